import markUrl from "./orvelline-mark.svg";

/** The app's mark, a speech bubble in which an O unrolls into a line. It is decoration, so screen readers skip it. */
export function OrvellineMark({ size, className }: { size: number; className?: string }) {
  return <img src={markUrl} alt="" width={size} height={size} draggable={false} className={className} />;
}

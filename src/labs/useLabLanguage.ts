import { useAppLanguage } from "@/strings/useAppLanguage";

/** Picks one of a lab's own two texts: Portuguese where the interface is, English everywhere else. */
export function useLabLanguage(): <Text>(portuguese: Text, english: Text) => Text {
  const isPortuguese = useAppLanguage().tag.toLowerCase().startsWith("pt");
  return (portuguese, english) => (isPortuguese ? portuguese : english);
}

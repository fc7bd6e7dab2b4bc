import { useStore } from "@/lib/useStore";
import { presentNoon } from "@/platform/presentDay";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { timelineSeparatorLabel } from "./separators";

/** What stands above a message, in the device's present time zone. */
export function useSeparatorLabel(createdAt: number, previousCreatedAt: number | null): string | null {
  const { tag } = useAppLanguage();
  return useStore(presentNoon, () => timelineSeparatorLabel(createdAt, previousCreatedAt, tag));
}

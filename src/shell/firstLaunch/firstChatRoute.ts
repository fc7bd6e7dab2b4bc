export interface FirstLaunch {
  /** Onboarding is finished. */
  done: boolean;
  /** The build runs on the release channel "preview". */
  staging: boolean;
  /** A guided conversation is under way. */
  guide: boolean;
  /** The intro sheet waits to be shown. */
  sheet: boolean;
  chatId: string | null;
  /** Archived ones included, those in the trash not. */
  conversationCount: number;
}

export type FirstChatRoute = "home" | "chat" | "sheet" | "intro";

/** Where a start belongs: on the home, or still somewhere in the first launch. */
export function firstChatRoute({
  done,
  staging,
  guide,
  sheet,
  chatId,
  conversationCount,
}: FirstLaunch): FirstChatRoute {
  if (done || staging) return "home";
  if (guide) return "chat";
  if (sheet) return "sheet";
  if (chatId) return "chat";
  return conversationCount > 0 ? "home" : "intro";
}

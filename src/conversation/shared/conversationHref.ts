import type { Href, Router } from "@/platform/routing/router";

/** The route of a conversation, opened at its end or at one message. */
export function conversationHref(id: string, focusMessage?: string): Href {
  return { pathname: "/conversation/[id]", params: focusMessage ? { id, focusMessage } : { id } };
}

/** Goes back; to the home where nothing lies beneath, as under the very first conversation. */
export function leaveConversation(router: Router): void {
  if (router.canGoBack()) router.back();
  else router.replace("/");
}

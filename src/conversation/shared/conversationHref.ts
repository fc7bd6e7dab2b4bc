import type { Href, Router } from "@/platform/routing/router";

/** The parameters of a conversation's route. */
export type ConversationParams = {
  id: string;
  /** The message to open at. */
  focusMessage?: string;
  /** The kind of answer to that message that is half-written. Its view opens with it. */
  draft?: "reply" | "continue";
  /** A combined message whose originals are shown at once, and the one to stress among them. */
  provenanceOf?: string;
  provenanceSource?: string;
  /** The tokens of an arrival from a picture of the conversation. */
  spatialEntry?: string;
  nativePreviewToken?: string;
  /** How many short messages the stress lab sends, where that lab is on. */
  stress?: string;
};

/** The route of a conversation, opened at its end or at one message. */
export function conversationHref(
  id: string,
  focusMessage?: string,
  more?: Omit<ConversationParams, "id" | "focusMessage">,
): Href {
  const params: ConversationParams = { id, ...(focusMessage && { focusMessage }), ...more };
  return { pathname: "/conversation/[id]", params };
}

/** Goes back; to the home where nothing lies beneath, as under the very first conversation. */
export function leaveConversation(router: Router): void {
  if (router.canGoBack()) router.back();
  else router.replace("/");
}

/** The parameters of the route of a conversation's favourites. */
export type FavoritesParams = {
  id: string;
  /** "1" when the screen lies directly on the conversation's; otherwise there is one between them. */
  depth?: "1";
};

/** The favourites, for a push from the conversation's own screen. */
export function favoritesHref(id: string): Href {
  const params: FavoritesParams = { id, depth: "1" };
  return { pathname: "/conversation-favorites/[id]", params };
}

/** No preview is fetched yet, and a card without one shows nothing. */
export function LinkPreviewCardStandIn(_props: { url: string; own: boolean }) {
  return null;
}

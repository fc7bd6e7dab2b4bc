/** Nothing reads linked pages yet, so no link has a preview. */
export function ComposerLinkPreviewStandIn(_props: { url: string; pending: boolean; onDismiss(): void }) {
  return null;
}

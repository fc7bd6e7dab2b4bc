import { useEffect, useState } from "react";
import type { Size } from "@/platform/window";
import { choosePayload } from "../../files/pictureChoice";
import { useObjectUrl } from "../../files/useObjectUrl";
import type { AttachmentTrayItem } from "../../tray/attachmentTray";

export const sourceSize = ({ width, height }: AttachmentTrayItem): Size => ({
  width: width || 1,
  height: height || 1,
});

/** The source of an `<img>` for the whole picture: nothing while it is looked up, null when it can't be drawn. */
export function usePictureUrl({ storageKey, mimeType, width, height, kind }: AttachmentTrayItem) {
  const [found, setFound] = useState<{ storageKey: string; uri: string | null } | null>(null);
  useEffect(() => {
    if (kind === "video") return;
    void choosePayload({ storageKey, width, height }).then((uri) => setFound({ storageKey, uri }));
  }, [storageKey, width, height, kind]);
  const uri = found?.storageKey === storageKey ? found.uri : undefined;
  const url = useObjectUrl(uri ?? null, mimeType);
  return uri === undefined ? undefined : url;
}

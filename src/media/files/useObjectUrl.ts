import { useEffect, useState } from "react";
import { createGeneration } from "@/lib/generation";
import { openObjectUrl, peekObjectUrl } from "@/platform/files/objectUrls";
import { noteLookUp } from "./assetFiles";

/** What an `<img>` or a `<video>` shows a file by: nothing while it is looked up, null when there is none. */
export function useObjectUrl(uri: string | null, mimeType?: string): string | null | undefined {
  const [found, setFound] = useState<{ uri: string; url: string | null } | null>(null);
  useEffect(() => {
    if (uri === null) return;
    const lookUps = createGeneration();
    const isCurrent = lookUps.next();
    const opened = openObjectUrl(uri, mimeType);
    void opened.url.then((url) => {
      if (isCurrent()) setFound({ uri, url });
      noteLookUp(uri, url !== null);
    });
    return () => {
      lookUps.cancel();
      opened.release();
      setFound(null);
    };
  }, [uri, mimeType]);
  if (uri === null) return null;
  return found?.uri === uri ? found.url : peekObjectUrl(uri, mimeType);
}

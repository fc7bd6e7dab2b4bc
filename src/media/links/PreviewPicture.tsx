import { useState } from "react";
import { classes } from "@/design/css";
import styles from "./LinkPreview.module.css";
import type { LinkPicture } from "./linkPictures";

interface PreviewPictureProps {
  /** Nothing while it loads: its place is held. */
  picture: LinkPicture | undefined;
  /** Fitted whole, not cropped to fill. */
  whole: boolean;
  className: string | undefined;
  testID?: string;
}

/** Fades in only when it had to be waited for. Key it by the picture's web address. */
export function PreviewPicture({ picture, whole, className, testID }: PreviewPictureProps) {
  const [awaited] = useState(!picture);
  return (
    <span className={classes(styles.picture, whole && styles.whole, className)} data-testid={testID}>
      {picture && (
        <img src={picture.url} alt="" draggable={false} className={classes(awaited && styles.arrives)} />
      )}
    </span>
  );
}

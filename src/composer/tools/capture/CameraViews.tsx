/*
 * Draws the parts the camera and scan panels have in common: the live picture or the reason there
 * is none, the shutter and a short status note. `CameraBody` checks its cases in a fixed order:
 * permission unknown, not granted, failed start, and last the video. Mounting the video passes the
 * element to `attachPreview`, and `useCamera` starts a camera only once it has that element.
 */
import type { ReactNode } from "react";
import { ActivityIndicator } from "@/design/controls/ActivityIndicator";
import { classes, type StyleFragment } from "@/design/css";
import { Pressable, type PressableProps } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { useReduceMotion } from "@/design/useReduceMotion";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { showPermissionNote } from "@/surfaces/permissionNote";
import { GalleryButton, PanelNotice } from "../PanelButtons";
import styles from "./capture.module.css";
import type { Camera } from "./useCamera";

interface CameraBodyProps {
  camera: Camera;
  /** What the interface identifiers begin with. */
  name: "camera" | "scan";
  label: string;
  /** The other ways to a picture, without the permission and without a working camera. */
  whenRefused: ReactNode;
  whenBroken: ReactNode;
}

/** The live picture, or why there is none. */
export function CameraBody({ camera, name, label, whenRefused, whenBroken }: CameraBodyProps) {
  const { strings } = useAppLanguage();
  const moves = !useReduceMotion();
  const { permission, attachPreview } = camera;
  // Null means the first read hasn't answered yet, so a spinner shows instead of a refusal that
  // may prove wrong.
  if (!permission) {
    return (
      <PanelNotice>
        <ActivityIndicator label={label} size={28} />
      </PanelNotice>
    );
  }
  if (!permission.granted) {
    // While the question can still be put, the button asks again; after that it can only show the
    // note about the permission.
    const asks = permission.canAskAgain;
    return (
      <PanelNotice
        text={asks ? strings.cameraNeedsAccess : strings.cameraBlocked}
        testID={`${name}-permission`}
      >
        <GalleryButton
          primary
          title={asks ? strings.allowCamera : strings.openSettings}
          onPress={asks ? camera.askPermission : () => showPermissionNote("camera")}
        />
        {whenRefused}
      </PanelNotice>
    );
  }
  // A failed start takes the video away, so the hook loses its element and stops the camera. When
  // `startFailed` is cleared, a new element mounts and the camera starts afresh.
  if (camera.startFailed) {
    return (
      <PanelNotice text={strings.cameraFailedOpen} testID={`${name}-broken`}>
        {whenBroken}
      </PanelNotice>
    );
  }
  // With the permission granted and no failure, `usable` is false only in an inactive panel, which
  // then draws nothing here.
  return (
    camera.usable && (
      <video
        ref={attachPreview}
        className={classes(styles.preview, camera.capturing && moves && styles.capturing)}
        muted
        playsInline
        disablePictureInPicture
        tabIndex={-1}
        aria-hidden
        data-testid={`${name}-preview`}
      />
    )
  );
}

export function Shutter({
  children,
  ...button
}: Omit<PressableProps, "children"> & { children?: ReactNode }) {
  // `feedback` and `className` follow the spread, so a caller can't override them.
  return (
    <Pressable {...button} feedback="none" className={styles.shutter}>
      <span className={styles.disc}>{children}</span>
    </Pressable>
  );
}

/** A few words over the live picture. */
export function CameraNote({ text, place, testID }: { text: string; place: StyleFragment; testID: string }) {
  return (
    <Text variant="footnote" role="status" className={styles.note} style={place} testID={testID}>
      {text}
    </Text>
  );
}

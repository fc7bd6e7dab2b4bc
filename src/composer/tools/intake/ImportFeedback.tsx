import { useEffect, useRef } from "react";
import { showBanner } from "@/design/banner/banners";
import { showAlert } from "@/platform/alert";
import type { StringKey } from "@/strings/table";
import { fillTemplate } from "@/strings/template";
import { useAppLanguage, useWebStrings, useWebTexts } from "@/strings/useAppLanguage";
import { importTexts } from "@/strings/web/import";
import type { ImportFeedback } from "./intake";

type Texts = Partial<Record<NonNullable<ImportFeedback>, StringKey>>;

const MEDIA_TEXTS: Texts = {
  permission_denied: "mediaPermissionDenied",
  permission_blocked: "mediaPermissionBlocked",
  unavailable: "mediaUnavailable",
  provider_unavailable: "mediaProviderUnavailable",
  unsupported_type: "mediaUnsupported",
  too_large: "mediaTooLarge",
  invalid_file: "mediaInvalid",
  copy_failed: "mediaCopyFailed",
  disk_full: "mediaCopyFailed",
  recovery_failed: "mediaRecoveryFailed",
  interrupted: "mediaInterrupted",
};

const DOCUMENT_TEXTS: Texts = {
  unavailable: "filesUnavailable",
  provider_unavailable: "filesProviderUnavailable",
  unsupported_type: "filesUnsupported",
  too_large: "filesTooLarge",
  invalid_file: "filesInvalid",
  copy_failed: "filesCopyFailed",
  disk_full: "filesCopyFailed",
  recovery_failed: "filesRecoveryFailed",
  interrupted: "filesInterrupted",
};

interface FeedbackProps {
  state: ImportFeedback;
  /** Which of several chosen files has kept all out. */
  fileName?: string;
  /** Keep its identity. */
  onDismiss(): void;
}

function useFailureAlert(
  { state, fileName, onDismiss }: FeedbackProps,
  title: "media" | "files",
  texts: Texts,
) {
  const { strings } = useAppLanguage();
  const { storeFullTitle } = useWebStrings();
  const { noneAttached } = useWebTexts(importTexts);
  /** A failure is hidden while the app is in the background, and must not be reported again on its return. */
  const unanswered = useRef(false);

  useEffect(() => {
    if (state === "ready" || state === "duplicate") return onDismiss();
    const text = state && texts[state];
    if (!text || unanswered.current) return;
    unanswered.current = true;
    const onPress = () => {
      unanswered.current = false;
      onDismiss();
    };
    const culprit = fileName === undefined ? "" : `${fillTemplate(noneAttached, { name: fileName })} `;
    // The cancel button is also pressed by Back.
    showAlert(state === "disk_full" ? storeFullTitle : strings[title], culprit + strings[text], [
      { text: strings.done, style: "cancel", onPress },
    ]);
  }, [state, fileName, onDismiss, title, texts, strings, storeFullTitle, noneAttached]);
}

/** Explains a failed import of photos or videos. A successful one shows itself in the tray. */
export function MediaImportFeedback(props: FeedbackProps) {
  useFailureAlert(props, "media", MEDIA_TEXTS);
  return null;
}

/** The same for documents, with a banner while one is being copied. */
export function DocumentImportFeedback(props: FeedbackProps) {
  useFailureAlert(props, "files", DOCUMENT_TEXTS);
  const text = useAppLanguage().strings.filesCopying;
  const copying = props.state === "copying";
  useEffect(() => {
    if (copying) return showBanner({ topic: "document-import", text, busyLabel: text, lifetimeMs: 0 }).close;
  }, [copying, text]);
  return null;
}

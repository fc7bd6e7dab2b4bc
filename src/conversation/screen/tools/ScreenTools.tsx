import { useEffect } from "react";
import { DocumentImportFeedback, MediaImportFeedback } from "@/composer/tools/intake/ImportFeedback";
import { takeIntoTray } from "@/composer/tools/intake/trayIntake";
import { useSystemDocuments, useSystemMedia } from "@/composer/tools/intake/useIntakes";
import { MorphingComposerTools } from "@/composer/tools/MorphingComposerTools";
import type { ComposerTool } from "@/composer/tools/toolsProps";
import { useChangeCauses } from "@/diagnostics/useChangeCauses";
import { MAX_MESSAGE_ASSETS } from "@/domain";
import { useOnChange } from "@/lib/useOnChange";
import type { AssetSource } from "@/media/files/assetPaths";
import type { StoredOutcome } from "@/media/import/importOutcome";
import { registerAbandoned } from "@/media/import/registerImport";
import { useAttachmentTray } from "@/media/tray/attachmentTray";
import { nextFrame } from "@/platform/idle";
import { focusedElement } from "@/platform/input/focus";
import { useDatabase } from "@/shell/DatabaseProvider";
import { sessionFocusTarget } from "../presentation";
import type { ScreenProps } from "../useConversationScreen";
import { useCaptureRules } from "./useCaptureRules";

/** The composer's tools with the imports behind them, which end in the conversation's tray. */
export function ScreenTools({ screen }: ScreenProps) {
  const { conversationId, tools, timelineShown, presentation } = screen;
  const { assets } = useDatabase();
  const { captureAllowed, toolsEligible } = useCaptureRules(screen);
  const room = MAX_MESSAGE_ASSETS - useAttachmentTray(conversationId).items.length;
  const focus = sessionFocusTarget(presentation);

  const intoTray =
    (source: AssetSource) =>
    ({ candidate, candidates = [candidate], leftOut }: StoredOutcome) =>
      takeIntoTray({ assets, conversationId }, source, candidates, leftOut);
  const media = useSystemMedia({
    scope: `${conversationId}:${focus ? `${focus.kind}:${focus.messageId}` : ""}`,
    eligible: captureAllowed,
    onCandidates: intoTray("media"),
    onAbandoned: (candidates) => registerAbandoned(assets, "media", candidates),
  });
  const documents = useSystemDocuments({
    scope: conversationId,
    eligible: captureAllowed && timelineShown,
    onCandidates: intoTray("documents"),
    onAbandoned: (candidates) => registerAbandoned(assets, "documents", candidates),
  });
  useChangeCauses({ pMedia: media, pDocs: documents });

  // The open tools take every touch and key, so whatever else changes the screen comes from within the app.
  useOnChange(presentation, tools.close);

  // After a picker the focus may be nowhere. Where it has a place, in the text field above all, it stays.
  const completed = media.completed + documents.completed;
  useEffect(() => {
    if (completed === 0) return;
    return nextFrame(() => focusedElement() ?? tools.triggerRef.current?.querySelector("button")?.focus());
  }, [completed, tools]);

  function chooseComposerTool(tool: ComposerTool) {
    tools.close();
    if (tool === "expand") screen.commands.setExpanded(true);
    else if (tool === "photos" || tool === "camera") media.select(tool, room);
    else if (tool === "files") documents.select();
    else if (tool === "delete") screen.selection.beginEmpty("delete");
  }

  return (
    <>
      <MorphingComposerTools
        controller={tools}
        eligible={toolsEligible}
        topInset={screen.topInset}
        offers={{
          photos: media.photosAvailable,
          camera: media.cameraAvailable,
          scan: media.cameraAvailable,
          files: documents.available && timelineShown,
          delete: timelineShown,
        }}
        filesBusy={documents.busy}
        mediaBusy={media.busy}
        mediaRoom={room}
        selectionKey={conversationId}
        onChoose={chooseComposerTool}
        onGalleryImport={media.importAssets}
      />
      <MediaImportFeedback state={media.feedback} fileName={media.fileName} onDismiss={media.dismiss} />
      <DocumentImportFeedback state={documents.feedback} onDismiss={documents.dismiss} />
    </>
  );
}

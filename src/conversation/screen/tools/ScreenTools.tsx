import { useEffect } from "react";
import { recoverImports } from "@/composer/tools/intake/entrances";
import { chooseDocuments, chooseMedia, takeMedia } from "@/composer/tools/intake/trayIntake";
import { MorphingComposerTools } from "@/composer/tools/MorphingComposerTools";
import type { ComposerTool } from "@/composer/tools/toolsProps";
import { MAX_MESSAGE_ASSETS } from "@/domain";
import { useOnChange } from "@/lib/useOnChange";
import { useArrivals } from "@/media/tray/arrivals";
import { useAttachmentTray } from "@/media/tray/attachmentTray";
import { nextFrame, runAfterInteractions } from "@/platform/idle";
import { focusedElement } from "@/platform/input/focus";
import { useDatabase } from "@/shell/DatabaseProvider";
import type { ScreenProps } from "../useConversationScreen";
import { useCaptureRules } from "./useCaptureRules";

/** The composer's tools. What they bring in ends in the conversation's tray, also when this screen has gone. */
export function ScreenTools({ screen }: ScreenProps) {
  const { conversationId, tools, timelineShown, presentation } = screen;
  const { assets } = useDatabase();
  const { sources, toolsEligible } = useCaptureRules(screen);
  const waiting = useAttachmentTray(conversationId).items.length + useArrivals(conversationId).length;
  const target = { assets, conversationId };

  const takesFiles = Object.values(sources).some(Boolean);
  useEffect(
    () => (takesFiles ? runAfterInteractions(() => recoverImports(assets)) : undefined),
    [takesFiles, assets],
  );

  // The open tools take every touch and key, so whatever else changes the screen comes from within the app.
  useOnChange(presentation, tools.close);

  /** After a picker the focus may be nowhere. Where it has a place, in the text field above all, it stays. */
  const keepFocus = () =>
    nextFrame(() => focusedElement() ?? tools.triggerRef.current?.querySelector("button")?.focus());

  function chooseComposerTool(tool: ComposerTool) {
    tools.close();
    if (tool === "expand") screen.commands.setExpanded(true);
    else if (tool === "photos" || tool === "camera") void chooseMedia(target, tool).then(keepFocus);
    else if (tool === "files") void chooseDocuments(target).then(keepFocus);
    else if (tool === "delete") screen.selection.beginEmpty("delete");
  }

  return (
    <MorphingComposerTools
      controller={tools}
      eligible={toolsEligible}
      topInset={screen.topInset}
      offers={{
        photos: sources.photos,
        camera: sources.camera,
        scan: sources.camera,
        files: sources.files && timelineShown,
        delete: timelineShown,
      }}
      mediaRoom={MAX_MESSAGE_ASSETS - waiting}
      selectionKey={conversationId}
      onChoose={chooseComposerTool}
      onGalleryImport={(media) => takeMedia(target, media)}
    />
  );
}

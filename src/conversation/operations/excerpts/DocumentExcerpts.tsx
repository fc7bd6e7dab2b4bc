/*
 * Joins the document viewer's callbacks to the shared excerpt actions and surfaces, so that text
 * selected in a document gets the same bubble and sheet as a message's.
 */
import { useLayoutEffect } from "react";
import type { DocumentExcerptsProps } from "@/media/documents/excerptsContext";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useRouter } from "@/shell/navigation/navigation";
import { conversationHref } from "../../shared/conversationHref";
import { ExcerptSurfaces } from "./ExcerptSurfaces";
import { useExcerptActions } from "./useExcerptActions";

/** The selection of text in the viewer's document. It offers what a message of somebody else's would. */
export function DocumentExcerpts({ source, onMark, onDerive, onLeave }: DocumentExcerptsProps) {
  const { editMessage } = useDatabase();
  const router = useRouter();
  const excerpts = useExcerptActions({
    markExcerpt: onMark,
    // A missing title is handed on as null.
    deriveExcerpt: ({ excerpt, title }) => onDerive(excerpt, title ?? null),
    // The navigation is given to `onLeave` to run, instead of being started here.
    onOpenConversation: (id) => onLeave(() => router.push(conversationHref(id))),
  });
  const { openSelection } = excerpts;
  // A new source opens a new selection, before the browser paints.
  useLayoutEffect(() => openSelection(source), [openSelection, source]);
  return <ExcerptSurfaces excerpts={excerpts} canModify editMessage={editMessage} />;
}

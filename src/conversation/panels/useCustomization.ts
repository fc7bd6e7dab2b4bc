import { useEffect, useState } from "react";
import { type ConversationAvatarColor, type CustomColor, isCustomColor } from "@/domain";
import { createGeneration } from "@/lib/generation";
import { showAlert } from "@/platform/alert";
import { releaseFile } from "@/platform/files/pageFiles";
import type { ConversationAvatar, DatabaseClient } from "@/repositories/client";
import { useOptionalDatabase } from "@/shell/DatabaseProvider";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { pictureTexts } from "@/strings/web/pictures";
import { type PendingPhoto, pickAvatarPhoto, storeAvatarPhoto } from "./avatarPhoto";

export interface CustomizationInputs {
  conversationId: string;
  /** Null for an untitled conversation. */
  title: string | null;
  /** Loaded by the sheet when it is left out. */
  avatar?: ConversationAvatar | null;
  /** Resolves once the title is stored; an empty text clears it. When it rejects, the sheet shows an alert. */
  onRename(text: string): Promise<unknown>;
}

type ColorAvatar = Extract<ConversationAvatar, { kind: "color" }>;
/** The avatar that Save will store; null removes the present one. */
type AvatarChange = ColorAvatar | PendingPhoto | null;

/** Answers the avatar as it is stored now, and rejects when it isn't. */
async function storeAvatar(
  db: DatabaseClient | null,
  conversationId: string,
  change: AvatarChange,
): Promise<ConversationAvatar | null> {
  if (!db) throw new Error("there is no database");
  if (change?.kind === "photo") return storeAvatarPhoto(db, conversationId, change);
  if (!change) await db.plan.clearAvatar(conversationId);
  else if ((await db.plan.setAvatarColor(conversationId, change.color)) !== "ok") {
    throw new Error("the colour was refused");
  }
  return change;
}

const colorOf = (avatar: ConversationAvatar | null) => (avatar?.kind === "color" ? avatar.color : null);

/** The title and the avatar as they are being edited. Nothing is stored before `save`. */
export function useCustomization({ conversationId, title, avatar, onRename }: CustomizationInputs) {
  const { strings, tag } = useAppLanguage();
  const db = useOptionalDatabase();
  const [name, setName] = useState(title ?? "");
  const [current, setCurrent] = useState(avatar ?? null);
  const [change, setChange] = useState<AvatarChange | "keep">("keep");
  const [customColor, setCustomColor] = useState<CustomColor | null>(null);
  const [busy, setBusy] = useState(false);
  const [picking, setPicking] = useState(false);

  const pendingPhoto = change !== "keep" && change?.kind === "photo" ? change : null;
  useEffect(() => (pendingPhoto ? () => releaseFile(pendingPhoto.photo.uri) : undefined), [pendingPhoto]);

  const loadsAvatar = avatar === undefined;
  useEffect(() => {
    if (!loadsAvatar || !db) return;
    const load = createGeneration();
    const isCurrent = load.next();
    db.plan.avatar(conversationId).then(
      (found) => isCurrent() && setCurrent(found),
      () => {},
    );
    return load.cancel;
  }, [loadsAvatar, db, conversationId]);

  const titleChanged = name.trim() !== (title ?? "").trim();
  const dirty = titleChanged || change !== "keep";
  const shownAvatar = change === "keep" || change?.kind === "photo" ? current : change;
  const currentColor = colorOf(current);

  function fail(heading: string, message?: string) {
    setBusy(false);
    showAlert(heading, message);
  }

  async function save(close: () => void): Promise<void> {
    if (picking) return;
    if (busy || !dirty) return close();
    setBusy(true);
    if (change !== "keep") {
      const stored = await storeAvatar(db, conversationId, change).catch(() => "failed" as const);
      if (stored === "failed") return fail(strings.rename, strings.nothingChanged);
      // Should the rename fail now, a second Save has only that left to do.
      setCurrent(stored);
      setChange("keep");
    }
    const renamed =
      !titleChanged ||
      (await onRename(name.trim()).then(
        () => true,
        () => false,
      ));
    if (renamed) close();
    else fail(strings.renameFailed, change === "keep" ? strings.nothingChanged : undefined);
  }

  return {
    name,
    setName,
    busy,
    dirty,
    shownAvatar,
    shownColor: pendingPhoto ? null : colorOf(shownAvatar),
    pendingPhoto,
    hasCover: pendingPhoto !== null || shownAvatar !== null,
    picking,
    /** Call it inside the tap. A cancelled pick leaves everything as it was. */
    async pickPhoto() {
      if (picking || busy) return;
      setPicking(true);
      await pickAvatarPhoto().then(
        (picked) => picked && setChange(picked),
        () => showAlert(strings.avatarSetCover, pictureTexts(tag).cannotShow),
      );
      setPicking(false);
    },
    swatchValue: customColor ?? (isCustomColor(currentColor) ? currentColor : null),
    chooseColor(color: ConversationAvatarColor) {
      if (isCustomColor(color)) setCustomColor(color);
      setChange({ kind: "color", color });
    },
    removeAvatar: () => setChange(null),
    save,
  };
}

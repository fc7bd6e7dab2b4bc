/*
 * Mounts an empty field element and hands it to a controller that links it with the session and
 * the text tools. One layout effect creates and disposes of the controller, a second one refreshes
 * it when something that affects the drawing changes. The imperative handle forwards to whichever
 * controller is current, so a parent can hold on to it while controllers come and go.
 */
import { useImperativeHandle, useLayoutEffect, useRef, useState } from "react";
import { classes } from "@/design/css";
import { useTheme } from "@/design/theme/useTheme";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useStore } from "@/lib/useStore";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./ComposerInput.module.css";
import { FieldElement } from "./FieldElement";
import { availableFieldKind } from "./fieldChoice";
import { createInputController, type InputController } from "./inputController";
import type { ComposerInputProps } from "./inputProps";

/** The composer's text field. React draws only the empty element; its text belongs to the controller. */
export function ComposerInput({
  session,
  textTools,
  kind,
  className,
  style,
  ref,
  ...host
}: ComposerInputProps) {
  const { strings } = useAppLanguage();
  const theme = useTheme();
  // Passed as an initialiser, so the check runs on mount and not at every render.
  const [available] = useState(availableFieldKind);
  const shownKind = kind ?? available;
  const loading = useStore(session, ({ hydration }) => hydration === "pending");
  const latestHost = useLatestCallback(() => ({ ...host, theme }));
  const element = useRef<HTMLDivElement & HTMLTextAreaElement>(null);
  const controller = useRef<InputController>(null);

  useLayoutEffect(() => {
    if (!element.current) return;
    const options = { element: element.current, kind: shownKind, session, textTools, host: latestHost };
    const created = createInputController(options);
    controller.current = created;
    // The ref is emptied before disposal, so calls through the handle find no controller that is
    // being taken apart.
    return () => {
      controller.current = null;
      created.dispose();
    };
  }, [shownKind, session, textTools, latestHost]);

  // Joined to a string because effects compare by identity: a new array with the same labels must
  // not cause a refresh.
  const labels = host.mentionLabels.join("\n");
  // Has to stay below the creating effect. Effects run in the order of their declaration, so a new
  // controller exists by the time it is refreshed.
  useLayoutEffect(() => {
    controller.current?.refresh();
  }, [shownKind, session, textTools, theme, labels, host.active, host.expanded, host.editBubble]);

  useImperativeHandle(
    ref,
    () => ({
      focus: () => controller.current?.focus(),
      blur: () => controller.current?.blur(),
      hasFocus: () => controller.current?.hasFocus() ?? false,
      commitComposition: () => controller.current?.commitComposition(),
      replaceText: (text) => controller.current?.replaceText(text),
    }),
    [],
  );

  return (
    <FieldElement
      ref={element}
      kind={shownKind}
      className={classes(styles.field, className)}
      style={style}
      autoCapitalize="sentences"
      aria-label={strings.message}
      aria-description={strings.messageInputHint}
      aria-busy={loading}
      data-testid="composer-input"
    />
  );
}

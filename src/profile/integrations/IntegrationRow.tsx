/*
 * Draws the rows of the integrations panel, each with a switch, a note and, where needed, a line
 * about its state. A device row combines two separate facts: the browser's permission, which the
 * panel reads and passes in, and the app's own choice, which is stored. Turning the switch writes
 * the choice and may then ask the browser; `refresh` makes the panel read the permission again,
 * and the new state comes back down as a prop. The row for link previews shares the layout but has
 * the stored choice alone.
 */
import type { ReactNode } from "react";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { Switch } from "@/design/controls/Switch";
import { type ControlIconName, NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Text } from "@/design/Text";
import { useStore } from "@/lib/useStore";
import { type IntegrationId, useIntegrationEnabled, writeIntegrationEnabled } from "@/message/integrations";
import { connectPhotoFolder, photoFolderName } from "@/platform/capture/photoFolder";
import { canBeShareTarget } from "@/platform/storage/shareInbox";
import { fillTemplate, joinSentences } from "@/strings/template";
import { useAppLanguage, useWebTexts } from "@/strings/useAppLanguage";
import { integrationTexts } from "@/strings/web/integrations";
import { useInfoHint } from "@/surfaces/hints/useInfoHint";
import { showPermissionNote } from "@/surfaces/permissionNote";
import styles from "./IntegrationsPanel.module.css";
import { type DeviceIntegration, type IntegrationState, requestIntegration } from "./integrationStatus";

/**
 * Maps each device integration to the key of its title, since the calendar's key differs from its
 * id. `as const` keeps the keys literal, so that the lookup in `strings` is checked by type.
 */
const TITLES = {
  photos: "photos",
  camera: "camera",
  files: "files",
  calendar: "integrationCalendarEvent",
  share: "share",
} as const;

/**
 * Has a key for every state, and "checking" for the time before the first reading.
 */
const STATE_TEXTS = {
  available: "integrationAvailable",
  limited: "integrationLimited",
  denied: "integrationDenied",
  notAsked: "integrationNotAsked",
  unavailable: "integrationUnavailable",
  unknown: "integrationUnknown",
  checking: "integrationChecking",
} as const;

interface RowProps {
  id: IntegrationId;
  icon: ControlIconName;
  title: string;
  /**
   * The accessible name of the whole group. Device rows put their state into it, as in "Camera,
   * Denied", so it is heard even when no state line is drawn.
   */
  label: string;
  note: string;
  stateLine?: ReactNode;
  control: ReactNode;
  children?: ReactNode;
}

/**
 * A fieldset, so that the switch and the buttons under it belong to one named group.
 */
function Row({ id, icon, title, label, note, stateLine, control, children }: RowProps) {
  const hint = useInfoHint(note, `integration-${id}`);
  return (
    <fieldset aria-label={label} className={styles.row} data-testid={`integration-${id}`}>
      <div className={styles.line}>
        <span className={styles.icon}>
          <NativeControlIcon name={icon} size={18} />
        </span>
        <div className={styles.words}>
          <div className={styles.title}>
            <Text>{title}</Text>
            {hint.button}
          </div>
          {stateLine}
        </div>
        {control}
      </div>
      {hint.note}
      {children}
    </fieldset>
  );
}

/**
 * Picks the row's explanation. The order of the checks matters: files, share, calendar and camera
 * have all returned before the last two lines, whose texts are about photos alone.
 */
function useNote(id: DeviceIntegration, state: IntegrationState | undefined): string {
  const { strings } = useAppLanguage();
  const texts = useWebTexts(integrationTexts);
  const folder = useStore(photoFolderName) ?? "";
  if (id === "files") return strings.integrationFilesNote;
  // Where the app can receive shared things, a second sentence about that follows the usual one.
  if (id === "share" && canBeShareTarget()) return joinSentences(texts.share, texts.shareInto);
  if (id === "calendar" || id === "share") return texts[id];
  if (id === "camera") return state === "denied" ? texts.cameraDenied : strings.integrationCameraNote;
  if (state === "limited") return fillTemplate(texts.photosLimited, { folder });
  return state === "unavailable" ? texts.photosUnavailable : texts.photos;
}

interface IntegrationRowProps {
  id: DeviceIntegration;
  /** Undefined until it is known. */
  state: IntegrationState | undefined;
  refresh(): void;
}

/** One thing of the device: whether the browser allows it, and whether the app uses it. */
export function IntegrationRow({ id, state, refresh }: IntegrationRowProps) {
  const { strings } = useAppLanguage();
  const texts = useWebTexts(integrationTexts);
  const enabled = useIntegrationEnabled(id);
  const note = useNote(id, state);
  const title = strings[TITLES[id]];
  // Photos without folder access get a text of their own in place of the general one for
  // "unavailable".
  const usesPicker = id === "photos" && state === "unavailable";
  const systemText = usesPicker ? texts.photosPicker : strings[STATE_TEXTS[state ?? "checking"]];
  // The app's own choice wins: when it is off the row says so, whatever the browser allows.
  const stateText = enabled ? systemText : strings.integrationOff;
  // Only photos and camera can be denied or limited, as the other integrations are read as either
  // available or unavailable. So whatever isn't photos here is the camera.
  const openSettings = () => showPermissionNote(id === "photos" ? "photos" : "camera");

  // Stores the choice before the browser has answered. A refusal therefore leaves the choice on,
  // and the row can say "Denied" while its switch, which needs both, stays off. The next press
  // then arrives as a turning on again, not off.
  function turn(on: boolean) {
    writeIntegrationEnabled(id, on);
    // Reads the state again after a failure as well as a success. Nothing is awaited before the
    // request, so it still starts inside the tap.
    if (on && state === "notAsked") void requestIntegration(id).then(refresh, refresh);
    // Looks at the state from when the row was drawn. A request refused just now doesn't bring up
    // the note; the next press does.
    if (on && state === "denied") openSettings();
  }

  return (
    <Row
      id={id}
      icon={id}
      title={title}
      label={`${title}, ${stateText}`}
      note={note}
      stateLine={
        (state !== "available" || !enabled) && (
          <Text
            variant="footnote"
            color={enabled && state === "denied" ? "danger" : "textSecondary"}
            testID={`integration-${id}-state`}
          >
            {stateText}
          </Text>
        )
      }
      control={
        <Switch
          label={title}
          hint={texts.switchHint}
          on={enabled && (state === "available" || state === "limited")}
          disabled={!state || state === "unavailable" || state === "unknown"}
          onChange={turn}
          testID={`integration-${id}-switch`}
        />
      }
    >
      {enabled && (state === "denied" || state === "limited") && (
        <div className={styles.buttons}>
          {id === "photos" && (
            <NativeGlassButton
              compact
              title={strings.storageChange}
              label={`${title}, ${strings.storageChange}`}
              onPress={() => void connectPhotoFolder().then(refresh, refresh)}
              testID="integration-photos-folder"
            />
          )}
          <NativeGlassButton
            compact
            title={strings.integrationOpenSettings}
            label={`${title}, ${strings.integrationOpenSettings}`}
            hint={texts.openSettingsHint}
            onPress={openSettings}
            testID={`integration-${id}-settings`}
          />
        </div>
      )}
    </Row>
  );
}

/**
 * No permission stands behind link previews, so there is no state line, and the switch shows the
 * stored choice directly.
 */
export function LinkPreviewsRow() {
  const { linkPreviews: title, linkPreviewsNote } = useAppLanguage().strings;
  const enabled = useIntegrationEnabled("linkPreviews");
  return (
    <Row
      id="linkPreviews"
      icon="openIn"
      title={title}
      label={title}
      note={linkPreviewsNote}
      control={
        <Switch
          label={title}
          on={enabled}
          onChange={(on) => writeIntegrationEnabled("linkPreviews", on)}
          testID="integration-linkPreviews-switch"
        />
      }
    />
  );
}

/*
 * Shows the integrations in three groups: those of the device, link previews, and those announced
 * for later. One query reads the state of all device integrations together, and each row gets its
 * own part of it along with `reload`, so a change made in one row refreshes them all. While the
 * panel is in view, the window's focus triggers the same reading, which catches permissions
 * changed elsewhere.
 */
import { useEffect } from "react";
import { MorphGlassPill } from "@/design/controls/MorphGlassPill";
import { css } from "@/design/css";
import { Text } from "@/design/Text";
import { useStore } from "@/lib/useStore";
import { appState, onWindowFocus } from "@/platform/appState";
import { canBeShareTarget } from "@/platform/storage/shareInbox";
import { useLiveQuery } from "@/shell/useLiveQuery";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { IntegrationRow, LinkPreviewsRow } from "./IntegrationRow";
import styles from "./IntegrationsPanel.module.css";
import { DEVICE_INTEGRATIONS, readIntegrations } from "./integrationStatus";

/**
 * Each entry is the key of its text and also the end of its test ID. The list keeps this order on
 * the page.
 */
export const DEFERRED_INTEGRATIONS = [
  "integrationContacts",
  "integrationLocation",
  "integrationMaps",
  "integrationReminders",
  "integrationShortcuts",
  "integrationInbound",
  "integrationWidgets",
  "integrationHealth",
] as const;

/** What the app may use on the device. The permissions are read whenever the panel comes into view. */
export function IntegrationsPanel({ topContentInset, active }: { topContentInset: number; active: boolean }) {
  const { strings } = useAppLanguage();
  // Both must hold: the app is active and this panel is the one in use. When either ends, the
  // query turns inactive and the focus listener is removed.
  const inView = useStore(appState) === "active" && active;
  // Without a first reading `status` is undefined. The rows then get an undefined state, say that
  // they are checking, and keep their switches disabled.
  const { value: status, reload } = useLiveQuery({
    key: "integrations",
    active: inView,
    read: readIntegrations,
  });
  // Where the app can already receive shared things, "integrationInbound" is no longer something
  // for later, and seven of the eight entries remain.
  const deferred = DEFERRED_INTEGRATIONS.filter((key) => key !== "integrationInbound" || !canBeShareTarget());
  // A browser's site settings open over the page, which stays visible.
  useEffect(() => (inView ? onWindowFocus(reload) : undefined), [inView, reload]);
  return (
    <div
      className={styles.panel}
      style={css({ "--top": `${topContentInset}px` })}
      data-testid="integrations-panel"
    >
      <Text as="h2" variant="footnoteStrong" color="textSecondary">
        {strings.integrationsOnDevice}
      </Text>
      <MorphGlassPill card testID="integrations-group">
        {DEVICE_INTEGRATIONS.map((id) => (
          <IntegrationRow key={id} id={id} state={status?.[id]} refresh={reload} />
        ))}
      </MorphGlassPill>
      <MorphGlassPill card>
        <LinkPreviewsRow />
      </MorphGlassPill>
      <Text as="h2" variant="footnoteStrong" color="textSecondary" className={styles.later}>
        {strings.integrationsLater}
      </Text>
      <ul className={styles.deferred} data-testid="integrations-deferred">
        {deferred.map((key) => (
          <li
            key={key}
            aria-label={`${strings[key]}. ${strings.integrationLaterHint}`}
            data-testid={`integration-later-${key}`}
          >
            <Text color="textSecondary">{strings[key]}</Text>
          </li>
        ))}
      </ul>
    </div>
  );
}

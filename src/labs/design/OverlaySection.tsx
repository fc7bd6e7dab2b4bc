/*
 * Opens sample sheets, a confirm card, callouts and alerts. The sheets and the card share the
 * `shown` state, so at most one of them is mounted, and `hide` unmounts it. Callouts and alerts
 * are started by calls instead and leave that state alone. No answer deletes anything.
 */
import { useRef, useState } from "react";
import { showAlert } from "@/platform/alert";
import { measureAnchor, useCallout } from "@/surfaces/callouts/useCallout";
import { ConfirmCard } from "@/surfaces/confirm/ConfirmCard";
import { FormSheet, ListSheet } from "./SampleSheets";
import { Row, Section } from "./Section";
import { Trigger } from "./Trigger";

function CalloutTrigger({ compact = false }) {
  const callout = useCallout();
  const button = useRef<HTMLElement>(null);
  const show = async () => {
    // Measured at each press, so the callout gets the button's position at that moment and not the
    // one from mounting. Without an anchor nothing is shown.
    const anchor = await measureAnchor(button);
    if (!anchor) return;
    callout?.show({
      anchor,
      compact,
      title: "Delete “Garden notes”?",
      message: "It stays in the Recycle Bin for a while.",
      actions: [
        { id: "delete", title: "Move to the Recycle Bin", destructive: true },
        { id: "keep", title: "Keep" },
      ],
      // Choosing an action has no effect of its own here; the sample is about how the callout
      // looks.
      onSelect() {},
    });
  };
  return (
    <Trigger ref={button} onPress={show}>
      {compact ? "Compact callout" : "Callout"}
    </Trigger>
  );
}

function ask() {
  // Choosing Empty raises a second alert from the handler of the first, which also exercises one
  // alert following another.
  showAlert("Empty the Recycle Bin?", "Its conversations can't be brought back.", [
    { text: "Cancel", style: "cancel" },
    { text: "Empty", style: "destructive", onPress: () => showAlert("The Recycle Bin is empty") },
  ]);
}

export function OverlaySection() {
  const [shown, setShown] = useState<"list" | "form" | "confirm" | null>(null);
  // Serves as confirm, cancel and dismiss alike, since the samples have no result to keep.
  const hide = () => setShown(null);
  return (
    <Section title="Sheets and questions">
      <Row caption="Sheets">
        <Trigger onPress={() => setShown("list")}>List sheet</Trigger>
        <Trigger onPress={() => setShown("form")}>Form sheet</Trigger>
      </Row>
      <Row caption="Questions">
        <CalloutTrigger />
        <CalloutTrigger compact />
        <Trigger onPress={() => setShown("confirm")}>Confirm card</Trigger>
        <Trigger onPress={ask}>Alert</Trigger>
      </Row>
      {shown === "list" && <ListSheet onDismiss={hide} />}
      {shown === "form" && <FormSheet onDismiss={hide} />}
      {shown === "confirm" && (
        <ConfirmCard
          title="Delete Message?"
          body="This message will be removed."
          confirmLabel="Delete"
          onConfirm={hide}
          onCancel={hide}
        />
      )}
    </Section>
  );
}

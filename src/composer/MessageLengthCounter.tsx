/*
 * Shows how much of the allowed length a text has used, in the danger colour once it is over the
 * limit, and passes every length on to `useLengthSaid`.
 */
import { Text } from "@/design/Text";
import { MAX_MESSAGE_LENGTH, MESSAGE_LENGTH_WARNING } from "@/domain";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { lengthText, useLengthSaid } from "./useLengthSaid";

interface MessageLengthCounterProps {
  length: number;
  testID?: string;
  className?: string;
}

/** "9,500 / 10,000", once a text comes near the limit. */
export function MessageLengthCounter({
  length,
  testID = "message-length-counter",
  className,
}: MessageLengthCounterProps) {
  const { tag } = useAppLanguage();
  // Stands before the early return, since a hook must run at every draw, also when no counter
  // shows.
  useLengthSaid(length);
  if (length < MESSAGE_LENGTH_WARNING) return null;
  return (
    <Text
      variant="footnote"
      color={length > MAX_MESSAGE_LENGTH ? "danger" : "textSecondary"}
      cap={1.6}
      align="end"
      className={className}
      style={{ fontVariantNumeric: "tabular-nums" }}
      testID={testID}
    >
      {lengthText(length, tag)}
    </Text>
  );
}

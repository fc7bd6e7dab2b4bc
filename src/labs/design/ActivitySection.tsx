/*
 * Shows the activity heatmap together with a line about the chosen day. The hook owns the
 * selection: a pick goes back to it through select, and until it yields a summary, the line shows
 * a hint instead.
 */
import { Text } from "@/design/Text";
import { ActivityHeatmap } from "@/profile/activity/ActivityHeatmap";
import { useActivity } from "@/profile/activity/useActivity";
import { Section } from "./Section";

export function ActivitySection() {
  const { days, counts, today, selected, select, summary } = useActivity(true);
  return (
    <Section title="Activity">
      <ActivityHeatmap days={days} counts={counts} today={today} selected={selected} onSelect={select} />
      <Text variant="footnote" color="textSecondary">
        {summary
          ? `Written: ${summary.created}. Edited: ${summary.edited}. Conversations: ${summary.conversationCount}.`
          : "Choose a day of this notebook."}
      </Text>
    </Section>
  );
}

import { Text } from "@/design/Text";
import styles from "./SearchNotice.module.css";

/** Stands in the place of the hits. Its owner keeps it in a live region, so that it is read out. */
export function SearchNotice({ title, advice }: { title?: string; advice: string }) {
  return (
    <div className={styles.notice}>
      {title && <Text variant="headline">{title}</Text>}
      <Text variant="callout" color="textSecondary">
        {advice}
      </Text>
    </div>
  );
}

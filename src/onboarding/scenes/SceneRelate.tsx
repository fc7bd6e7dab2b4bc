/*
 * Draws two stages inside Moments: a reply that quotes an earlier message, then two ways in which
 * several messages become one bubble. Change lays out both of the latter, with the messages before
 * an arrow and the result after it. The scene prepares the texts, and nothing is merged in
 * storage.
 */
import type { ReactNode } from "react";
import { Text } from "@/design/Text";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { Arrow, Card, Chip, DemoLabel, Row } from "../kit/cardMocks";
import { Bubble, ComposerMock, IconDisc, Quote } from "../kit/chatMocks";
import { Moments, Stage } from "../kit/stage";
import styles from "./scenes.module.css";

interface ChangeProps {
  label: string;
  result: string;
  /**
   * Goes into the time slot of the result bubble, so it may be any short text, such as "3 → 1",
   * and needn't be a time.
   */
  resultLabel: string;
  /**
   * What stands before the arrow; the caller brings its own bubbles or chips, as Change draws only
   * the result.
   */
  children: ReactNode;
}

/** A card that shows messages, and the one bubble that they become. */
function Change({ label, result, resultLabel, children }: ChangeProps) {
  return (
    <Card>
      <DemoLabel text={label} />
      <Row>
        <div className={styles.before}>{children}</div>
        <Arrow />
        <div className={styles.after}>
          <Bubble small time={resultLabel}>
            {result}
          </Bubble>
        </div>
      </Row>
    </Card>
  );
}

export function SceneRelate() {
  const { strings } = useAppLanguage();
  // The order here is the order of the bubbles and of the lines in the merged result. Each text
  // also serves as a React key, so the three must differ in every language.
  const errands = [strings.introMergeA, strings.introMergeB, strings.introMergeC];
  // The number comes from the list, so a fourth errand would turn the label's 3 into 4 and the
  // result's "3 → 1" into "4 → 1". The footnote reuses this label and stays in step with the card.
  const merge = `${strings.introChipMerge} ${errands.length}`;
  return (
    <Moments>
      <Stage key="reply" title={strings.introThreeTitleA} body={strings.introThreeBodyA}>
        <DemoLabel text={strings.introStepPull} />
        <div className={styles.pulled}>
          <Bubble time="9:42">{strings.introMsg3}</Bubble>
          <IconDisc name="reply" />
        </div>
        <Arrow down />
        <DemoLabel text={strings.introStepWrite} />
        <Bubble time="9:50">
          <Quote text={strings.introMsg3} />
          {strings.introReplyText}
        </Bubble>
        <ComposerMock draft={strings.introReplyText} />
      </Stage>
      <Stage key="merge" title={strings.introThreeTitleB} body={strings.introThreeBodyB}>
        <Change
          label={strings.introChipContinue}
          result={`${strings.introMergeA}, ${strings.introMergeB}`}
          resultLabel={strings.introSameBubble}
        >
          <Bubble small own={false}>
            {strings.introMergeA}
          </Bubble>
          <div className={styles.addition}>
            <Chip label={`+ ${strings.introMergeB}`} />
          </div>
        </Change>
        <Change label={merge} result={errands.join("\n")} resultLabel={`${errands.length} → 1`}>
          {errands.map((errand) => (
            <Bubble key={errand} small own={false}>
              {errand}
            </Bubble>
          ))}
        </Change>
        <Text variant="footnote" color="textSecondary" align="center">
          {[strings.introChipContinue, merge, strings.introUndoFive].join(" · ")}
        </Text>
      </Stage>
    </Moments>
  );
}

/*
 * Draws two stages of mock cards and bubbles inside Moments: one about tags, headings and
 * mentions, the other about a wallpaper, export formats and the trash. Apart from the "40%", the
 * bubble's time and the sizes, what it shows comes from the language's strings. No real notes or
 * settings are read, so the tracks and the chosen chips are fixed pictures.
 */
import { Text } from "@/design/Text";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { Card, Chip, Chips, DemoLabel, MenuRow, Row, TitledHint, Track } from "../kit/cardMocks";
import { Bubble, ComposerMock } from "../kit/chatMocks";
import { Moments, Stage } from "../kit/stage";
import styles from "./scenes.module.css";

export function SceneOrganize() {
  const { strings } = useAppLanguage();
  const mention = (heading: string) => `${strings.introMentionLead}@${heading}`;
  // The first stage tells one story through repeated strings. introTagA is the chosen chip and
  // also the tag on the bubble; introHeadingA is that bubble's headline, the first menu row and
  // the mention. Replace such a string everywhere at once, or the steps no longer match.
  return (
    <Moments>
      <Stage key="find" title={strings.introFourTitleA} body={strings.introFourBodyA}>
        <Chips
          firstChosen
          labels={[strings.introTagA, strings.introTagB, strings.introTagC, strings.introTagNew]}
        />
        <Bubble own={false} maxWidth="80%">
          <Text variant="headline">{strings.introHeadingA}</Text>
          {strings.introMsg4}
          <Chip label={strings.introTagA} />
        </Bubble>
        <Card gap={0}>
          <MenuRow glyph="@" title={strings.introHeadingA} hint={strings.introKindHeading} />
          <MenuRow glyph="@" title={strings.introHeadingB} hint={strings.introKindHeading} />
        </Card>
        <ComposerMock draft={mention(strings.introHeadingA.slice(0, 3))} />
        <Bubble time="9:51" maxWidth="92%">
          {mention(strings.introHeadingA)}
        </Bubble>
      </Stage>
      <Stage key="yours" title={strings.introFourTitleB} body={strings.introFourBodyB}>
        <Card>
          <div className={styles.wallpaper}>
            <Bubble small>{strings.introMsg4}</Bubble>
          </div>
          <Row>
            <DemoLabel text={strings.introDim} />
            <DemoLabel text="40%" />
          </Row>
          <Track fraction={0.5} />
        </Card>
        <Card>
          <Chips firstChosen labels={[strings.introFmtMarkdown, strings.introFmtText, strings.introFmtPdf]} />
          <Text variant="footnote" color="textSecondary">
            {strings.introExportFile}
          </Text>
        </Card>
        <Card>
          <Row>
            <TitledHint title={strings.trashTitle} hint={strings.introTrashNote} />
            <Chip label={strings.introTrashLeft} />
          </Row>
          <Track fraction={0.9} />
        </Card>
      </Stage>
    </Moments>
  );
}

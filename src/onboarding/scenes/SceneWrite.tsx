/*
 * Draws three stages inside Moments: messages being written, a menu for attaching things, and a
 * photo that gets its caption before it is sent. Every part is a mock filled with the language's
 * strings, and the menu rows are given no handler. The scene has no props or state; its fixed
 * times and repeated strings make the stages read as one conversation.
 */
import { NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { Arrow, Card, DemoLabel, MenuRow, Row } from "../kit/cardMocks";
import { Bubble, CaptionFieldMock, ComposerMock, PhotoMock, Typing } from "../kit/chatMocks";
import { Moments, Stage } from "../kit/stage";

export function SceneWrite() {
  const { strings } = useAppLanguage();
  // introMsg4 links the first two stages: it is still being typed in the muted bubble, then stands
  // as a sent one at 9:43. In the third, introCaptionText moves from the caption field into the
  // bubble below the photo. The times must not run backwards from stage to stage, here 9:41 to
  // 9:44.
  return (
    <Moments>
      <Stage key="messages" title={strings.introSceneTwoTitle} body={strings.introTwoBodyA}>
        <Bubble time="9:41">{strings.introMsg1}</Bubble>
        <Bubble time="9:42">{strings.introMsg2}</Bubble>
        <Bubble time="9:43">{strings.introMsg3}</Bubble>
        <Bubble muted>
          <Typing text={strings.introMsg4} />
        </Bubble>
        <ComposerMock />
      </Stage>
      <Stage key="attach" title={strings.introTwoTitleB} body={strings.introTwoBodyB}>
        <Bubble time="9:43">{strings.introMsg4}</Bubble>
        <Card gap={0}>
          <MenuRow
            glyph={<NativeControlIcon name="photos" />}
            title={strings.introMenuPhoto}
            hint={strings.introMenuMediaHint}
          />
          <MenuRow
            glyph={<NativeControlIcon name="play" />}
            title={strings.introMenuVideo}
            hint={strings.introMenuMediaHint}
          />
          <MenuRow
            glyph={<NativeControlIcon name="files" />}
            title={strings.introMenuFile}
            hint={strings.introMenuFileHint}
          />
        </Card>
        <ComposerMock />
      </Stage>
      <Stage key="caption" title={strings.introTwoTitleC} body={strings.introTwoBodyC}>
        <DemoLabel text={strings.introBeforeSend} />
        <Row>
          <PhotoMock width={88} height={60} />
          <CaptionFieldMock label={strings.introCaptionLabel} text={strings.introCaptionText} />
        </Row>
        <Arrow down />
        <DemoLabel text={strings.introAfterSend} />
        <Bubble time="9:44" maxWidth="78%">
          <PhotoMock width={190} height={120} />
          {strings.introCaptionText}
        </Bubble>
      </Stage>
    </Moments>
  );
}

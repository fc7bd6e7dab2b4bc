/*
 * Lets the user type a tag, see it on a preview of the conversation's row and store it. The text
 * and colour are local state, while the tags and carried ids come from useTagEditing, which
 * rereads them after changes. Both the save button and the Enter key end in submit, which needs
 * the panel's own close function and so receives it from the render props. The outcome of create
 * then decides whether the field is cleared and whether the panel closes.
 */
import { useState } from "react";
import { ChromaticSwatch } from "@/conversation/panels/ChromaticSwatch";
import { ColorCell } from "@/conversation/panels/ColorCell";
import { DockedPanel } from "@/conversation/panels/DockedPanel";
import { tagTone } from "@/conversation/shared/tagTone";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { useTheme } from "@/design/theme/useTheme";
import { isCustomColor, TAG_COLORS, TAG_NAME_MAX, tagName } from "@/domain";
import { isCompositionKey } from "@/platform/input/textEditing";
import type { ConversationRowVM } from "@/repositories/client";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { ConversationRow } from "../row/ConversationRow";
import { TagList } from "./TagList";
import styles from "./TagSheet.module.css";
import { useTagEditing } from "./useTagEditing";

interface TagSheetProps {
  conversation: ConversationRowVM;
  onClose: () => void;
}

/** Where tags are made, put on a conversation, taken off and deleted. Every change is stored at once. */
export function TagSheet({ conversation, onClose }: TagSheetProps) {
  const { strings } = useAppLanguage();
  const theme = useTheme();
  const { tags, carriedIds, toggle, create, askToDelete } = useTagEditing(conversation.id);
  const [text, setText] = useState("");
  // Not reset after a tag is made, so the next one starts with the same colour.
  const [color, setColor] = useState("accent");
  // Falsy when the text gives no usable name; this hides the save button, leaves the preview
  // without a new tag and stops submit.
  const name = tagName(text);
  const tone = tagTone(theme, color);
  // Filtering the full list keeps its order and gives an empty array until the tags are read.
  const carried = tags?.filter(({ id }) => carriedIds.has(id)) ?? [];

  async function submit(close: () => void) {
    // The Enter key gets here even while the save button is hidden.
    if (!name) return;
    const outcome = await create(name, color);
    // A refused name stays in the field for another try. After "created" the tag exists, so the
    // text goes although the conversation doesn't carry it.
    if (outcome !== "refused") setText("");
    // With "created" the panel stays open, and the new tag can be seen in the list without its
    // check.
    if (outcome === "attached") close();
  }

  return (
    <DockedPanel
      title={strings.tagsTitle}
      onClose={onClose}
      testID="tag-sheet"
      trailing={({ close }) =>
        name && (
          <NativeGlassButton
            symbol="save"
            appearance="filled"
            label={strings.create}
            testID="tag-create"
            onPress={() => submit(close)}
          />
        )
      }
    >
      {({ close }) => (
        <div className={styles.content}>
          <div
            role="img"
            aria-label={strings.tagPreviewTitle}
            className={styles.preview}
            data-testid="tag-preview"
          >
            <div inert>
              <ConversationRow
                card
                conversation={conversation}
                tags={name ? [...carried, { id: "new", name, color }] : carried}
              />
            </div>
          </div>
          <input
            className={styles.name}
            style={{ backgroundColor: tone.bg, color: tone.fg }}
            value={text}
            maxLength={TAG_NAME_MAX}
            placeholder={strings.tagNewTitle}
            aria-label={strings.tagName}
            autoCapitalize="none"
            autoComplete="off"
            autoCorrect="off"
            spellCheck={false}
            enterKeyHint="done"
            data-testid="tag-name"
            onChange={(event) => setText(event.target.value)}
            onKeyDown={({ key, nativeEvent }) =>
              key === "Enter" && !isCompositionKey(nativeEvent) && submit(close)
            }
          />
          <fieldset aria-label={strings.tagColorTitle} className={styles.colors}>
            {TAG_COLORS.map((choice) => (
              <ColorCell
                key={choice}
                label={choice}
                paint={tagTone(theme, choice).bg}
                selected={choice === color}
                disabled={false}
                testID={`tag-color-${choice}`}
                onPress={() => setColor(choice)}
              />
            ))}
            <ChromaticSwatch
              value={isCustomColor(color) ? color : null}
              selected={isCustomColor(color)}
              testID="tag-color-custom"
              onPick={setColor}
            />
          </fieldset>
          {tags && <TagList tags={tags} carriedIds={carriedIds} onToggle={toggle} onDelete={askToDelete} />}
        </div>
      )}
    </DockedPanel>
  );
}

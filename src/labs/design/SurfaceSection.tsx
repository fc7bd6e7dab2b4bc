/*
 * Shows the surfaces that controls and content rest on: glass pills, a forced dark stage, a text
 * field, skeletons and the mark. The same `ToolPill` is drawn in the page's theme and again inside
 * `ForceDarkTheme`, so the two can be compared. The section keeps no state, and its buttons do
 * nothing when pressed.
 */
import { GlassBackground } from "@/design/controls/GlassBackground";
import { MorphGlassPill } from "@/design/controls/MorphGlassPill";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { Skeleton } from "@/design/controls/Skeleton";
import { NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { OrvellineMark } from "@/design/OrvellineMark";
import { Text } from "@/design/Text";
import { ForceDarkTheme } from "@/design/theme/ForceDarkTheme";
import { useTheme } from "@/design/theme/useTheme";
import styles from "./Gallery.module.css";
import { Row, Section } from "./Section";

/**
 * Each name is at once the symbol, the label and the React key, so it must be a valid symbol name
 * and occur only once.
 */
const TOOLS = ["search", "calendar", "more"] as const;

function ToolPill() {
  // The buttons are plain and flagged `inPill`, because the pill around them supplies the glass.
  return (
    <MorphGlassPill control style={{ display: "flex" }}>
      {TOOLS.map((tool) => (
        <NativeGlassButton
          key={tool}
          symbol={tool}
          label={tool}
          appearance="plain"
          inPill
          onPress={() => {}}
        />
      ))}
    </MorphGlassPill>
  );
}

export function SurfaceSection() {
  // Read in this component, so these values belong to the theme around the section, also where
  // they are used for children of `ForceDarkTheme`.
  const { colors, spacing, radius } = useTheme();
  // Shared by the plain and the tinted card, so that only the tint and the text colour set them
  // apart. The skeleton further down makes a circle in a similar spirit of plain numbers: 44 px
  // wide with a radius of 22, half its side.
  const padded = { padding: spacing.md };
  return (
    <Section title="Surfaces">
      <Row caption="Pills: controls, content, with a tint">
        <ToolPill />
        <MorphGlassPill card style={padded}>
          <Text variant="callout">A card</Text>
        </MorphGlassPill>
        <MorphGlassPill card style={padded} tint={colors.accentSoft}>
          <Text variant="callout" color="accentText">
            Tinted
          </Text>
        </MorphGlassPill>
      </Row>
      <Row caption="Always dark, and a plate over a picture">
        <ForceDarkTheme>
          <div className={styles.stage}>
            <ToolPill />
            <div className={styles.picture}>
              <div className={styles.overMedia}>
                <GlassBackground radius={radius.control} overMedia />
                <NativeControlIcon name="play" color={colors.cameraControlText} />
              </div>
            </div>
          </div>
        </ForceDarkTheme>
      </Row>
      <Row caption="Text field; a press on any control leaves it the focus">
        <input className={styles.field} aria-label="Sample field" placeholder="Write something" />
      </Row>
      <Row caption="Skeleton">
        <Skeleton width={44} height={44} radius={22} />
        <Skeleton width="60%" height={14} />
      </Row>
      <Row caption="The mark">
        {[16, 25, 44, 96].map((size) => (
          <OrvellineMark key={size} size={size} />
        ))}
      </Row>
    </Section>
  );
}

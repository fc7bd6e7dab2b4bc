/*
 * Turns a tree of menu actions into rows by recursion. `MenuRows` keeps the visible actions of a
 * list, `MenuEntry` decides whether each is a plain row, an inline group or a list that unfolds,
 * and `MenuRow` draws it. No state is held here: the open ids and both callbacks come from the
 * menu's owner and are handed down unchanged, while the depth grows by one with each unfolded
 * list.
 */
import { classes } from "../css";
import { MaterialSymbol } from "../icons/MaterialSymbol";
import { Pressable } from "../Pressable";
import { Text } from "../Text";
import styles from "./MenuSurface.module.css";
import { actionId, beginsSection, type MenuAction, visibleActions } from "./menuAction";

const SYMBOL_SIZE = 22;

interface MenuLevel {
  depth: number;
  /**
   * One flat set for all depths, so two lists with the same id would unfold together.
   */
  openIds: ReadonlySet<string>;
  onChoose: (id: string) => void;
  onToggle: (id: string) => void;
}

interface MenuRowProps {
  action: MenuAction;
  depth: number;
  /** Given for a row that opens a nested list. */
  expanded?: boolean;
  onPress: () => void;
}

function MenuRow({ action, depth, expanded, onPress }: MenuRowProps) {
  const { title, image, attributes, state } = action;
  const discloses = expanded !== undefined;
  // `undefined` makes a plain `menuitem`. Any state but "on" still makes a checkbox, an unchecked
  // one. A row that unfolds a list shows no check, whatever its state.
  const checked = discloses || !state ? undefined : state === "on";
  return (
    <Pressable
      role={checked === undefined ? "menuitem" : "menuitemcheckbox"}
      aria-checked={checked}
      aria-expanded={expanded}
      label={title}
      disabled={attributes?.disabled}
      feedback="none"
      className={classes(styles.row, attributes?.destructive && styles.destructive)}
      style={{ "--depth": depth }}
      testID={`context-menu-item-${actionId(action)}`}
      onPress={onPress}
    >
      <span className={styles.symbol}>{image && <MaterialSymbol name={image} size={SYMBOL_SIZE} />}</span>
      <Text lines={2} cap={1.6} className={styles.title}>
        {title}
      </Text>
      {discloses && (
        <MaterialSymbol name={expanded ? "keyboard_arrow_down" : "chevron_right"} size={SYMBOL_SIZE} />
      )}
      {checked && <MaterialSymbol name="check" size={SYMBOL_SIZE} color="var(--color-accent)" />}
    </Pressable>
  );
}

function MenuEntry({ action, ...level }: MenuLevel & { action: MenuAction }) {
  const id = actionId(action);
  const nested = visibleActions(action.subactions);
  // Only visible subactions count, so an action whose subactions are all hidden is a row that can
  // be chosen.
  if (nested.length === 0)
    return <MenuRow action={action} depth={level.depth} onPress={() => level.onChoose(id)} />;
  // The group's rows stand at the depth of their neighbours, and its own title isn't drawn.
  if (action.displayInline) return <MenuRows {...level} actions={nested} separated={false} />;
  const expanded = level.openIds.has(id);
  return (
    <>
      <MenuRow action={action} depth={level.depth} expanded={expanded} onPress={() => level.onToggle(id)} />
      {expanded && (
        <div className={styles.section}>
          <MenuRows {...level} actions={nested} depth={level.depth + 1} />
        </div>
      )}
    </>
  );
}

/** The visible entries of one list; with `separated`, a hairline sets each inline group off from what precedes it. */
export function MenuRows({
  actions,
  separated = true,
  ...level
}: MenuLevel & { actions: readonly MenuAction[]; separated?: boolean }) {
  return visibleActions(actions).map((action, index) => (
    <div
      // biome-ignore lint/suspicious/noArrayIndexKey: groups often have no id, and an open menu's list is fixed
      key={index}
      className={separated && index > 0 && beginsSection(action) ? styles.section : undefined}
    >
      <MenuEntry action={action} {...level} />
    </div>
  ));
}

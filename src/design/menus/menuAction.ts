import type { MenuIcon } from "../icons/menuIcons";

/** One entry of an action menu. */
export interface MenuAction {
  /** What a choice reports; the title stands in when it is absent. */
  id?: string;
  title: string;
  /** A value of `nativeMenuIcons`. */
  image?: MenuIcon;
  attributes?: { destructive?: boolean; disabled?: boolean; hidden?: boolean };
  /** Makes the row checkable; "on" draws the check mark. */
  state?: "on" | "off";
  subactions?: readonly MenuAction[];
  /** Draws the sub-actions in the entry's place, as a section, instead of behind a row that opens. */
  displayInline?: boolean;
}

export function actionId(action: MenuAction): string {
  return action.id ?? action.title;
}

export function visibleActions(actions: readonly MenuAction[] = []): MenuAction[] {
  return actions.filter((action) => !action.attributes?.hidden);
}

/** Whether a hairline stands above the entry when another one precedes it. */
export function beginsSection(action: MenuAction): boolean {
  return Boolean(action.displayInline && action.subactions?.length);
}

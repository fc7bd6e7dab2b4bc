import { createContext, use, useEffect } from "react";

/** What the screens may do with the drawer behind the home. */
export interface ProfileSidebar {
  open: boolean;
  /** Opens it on its first page; only the home can. */
  show(): void;
  close(): void;
  /** Makes this the action of the drawer's Create, until the returned function is called or another one is registered. */
  registerCreate(action: () => void): () => void;
  /** Switches the drawer's swipe off until the returned function is called. */
  lockGesture(): () => void;
}

export const ProfileSidebarContext = createContext<ProfileSidebar | null>(null);

/** Null outside the drawer's shell. */
export function useProfileSidebar(): ProfileSidebar | null {
  return use(ProfileSidebarContext);
}

/** For a view whose own sideways drags mustn't open the drawer. */
export function useProfileSidebarGestureLock(locked: boolean): void {
  const lockGesture = useProfileSidebar()?.lockGesture;
  useEffect(() => (locked ? lockGesture?.() : undefined), [locked, lockGesture]);
}

/*
 * Places the screens in front of the drawer's pane and ties both to the drawer's state. The drawer
 * says whether it is wanted open, and the route decides whether it may be: away from "/" it counts
 * as closed. The surface host reports gestures back, through prepare while one is under way and
 * followCommit when it has settled. The content is built at the first use and handed the section
 * and the pane's colour.
 */
import { type ReactNode, useDeferredValue, useEffect, useId, useLayoutEffect, useState } from "react";
import { classes } from "@/design/css";
import { LazyView } from "@/design/LazyView";
import { CLOSES_FROM_BESIDE } from "@/design/layers/pressBeside";
import { NATIVE_DRAWER_SURFACES } from "@/design/panes/paneColors";
import { useStatusBarColor } from "@/design/theme/statusBar";
import { useTheme } from "@/design/theme/useTheme";
import { useBackHandler } from "@/design/useBackHandler";
import { useReduceMotion } from "@/design/useReduceMotion";
import { useReduceTransparency } from "@/design/useReduceTransparency";
import { useStore } from "@/lib/useStore";
import { useRouter } from "@/shell/navigation/navigation";
import { ProfileSidebarContext } from "@/shell/profileSidebar";
import { RecoveryBoundary } from "@/shell/recovery/RecoveryBoundary";
import { useAppLanguage } from "@/strings/useAppLanguage";
import {
  NativeSurfaceForeground,
  NativeSurfaceHost,
  NativeSurfaceRevealed,
} from "@/surfaces/host/NativeSurfaceHost";
import { createDrawer, type Drawer } from "./drawer";
import { drawerContent } from "./drawerContent";
import styles from "./ProfileSidebarShell.module.css";
import { usePaneFocus } from "./usePaneFocus";

/**
 * Passed to the host as the velocity threshold of its gesture.
 */
const FLING_SPEED = 1100;

function ProfileSidebarProvider({
  drawer,
  open,
  children,
}: {
  drawer: Drawer;
  open: boolean;
  children: ReactNode;
}) {
  // Passes on the part of the drawer that screens may use; back and select stay inside. The
  // functions are taken off the object, so they must work without `this`. `open` is the value
  // already combined with the route, not the drawer's own wish.
  const { show, close, registerCreate, lockGesture } = drawer;
  return (
    <ProfileSidebarContext value={{ open, show, close, registerCreate, lockGesture }}>
      {children}
    </ProfileSidebarContext>
  );
}

/** Stands around the screens, and keeps the personal space behind them. Only the home opens it. */
export function ProfileSidebarShell({ children }: { children: ReactNode }) {
  const router = useRouter();
  const route = useStore(router.state, ({ top }) => top.pathname);
  // The initializer gives the shell one drawer for its whole life. It passes a function rather
  // than `atHome`, so that the drawer asks for the route at the moment it needs it and not as it
  // was at the first render.
  const [drawer] = useState(() => createDrawer(() => router.state.getSnapshot().top.pathname === "/"));
  const { open: wanted, section, used, interactive, warmStorage, gestureLocks } = useStore(drawer.state);
  // In a task of its own, so that the first opening begins to move before the content is built.
  const built = useDeferredValue(used);
  const atHome = route === "/";
  // Derived while rendering, so the drawer counts as closed in the very render that leaves the
  // home.
  const open = wanted && atHome;
  // Also takes back the wish itself. Otherwise `wanted` would still be true on returning to "/",
  // and the drawer would open unasked.
  useLayoutEffect(() => (atHome ? undefined : drawer.close()), [drawer, atHome]);
  // Returns dispose without calling it: React runs it as the cleanup when the shell goes away.
  useEffect(() => drawer.dispose, [drawer]);

  // Registered after the host's own, so asked before it.
  useBackHandler(open, drawer.back);

  // The first value is the ref of the layer within the pane; the second is told of each focus in
  // the screens, through the capture handler below.
  const [pane, noteScreenFocus] = usePaneFocus(open);

  const { strings } = useAppLanguage();
  const { mode, colors } = useTheme();
  useStatusBarColor(open ? colors.surface : null);
  // Goes to the pane and to its content alike, because the blurs and the ground behind the title
  // have to blend into the pane.
  const paneColor = mode === "dark" ? NATIVE_DRAWER_SURFACES.dark.android : colors.surface;
  const id = useId();
  const reducedMotion = useReduceMotion();
  const reducedTransparency = useReduceTransparency();

  // The host sends coarse progress only until the drawer has been used, since prepare has nothing
  // to get ready after that. While open, the screens are inert; the layer that closes on a press
  // is therefore their sibling and not their child, or it would be inert too.
  return (
    <ProfileSidebarProvider drawer={drawer} open={open}>
      <NativeSurfaceHost
        testID="profile-sidebar-host"
        surface="profile-sidebar"
        contextId={`${id}:${route}`}
        open={open}
        gestureEnabled={atHome && gestureLocks === 0}
        velocityThreshold={FLING_SPEED}
        reducedMotion={reducedMotion}
        reducedTransparency={reducedTransparency}
        colorScheme={mode}
        progressEvents={used ? "none" : "coarse"}
        onProgress={drawer.prepare}
        onCommit={({ to }) => drawer.followCommit(to === "open")}
      >
        <NativeSurfaceRevealed
          testID="profile-drawer-pane"
          aria-label={strings.profile}
          className={classes(styles.pane, "continuous-corners")}
          style={{ backgroundColor: paneColor }}
        >
          <div ref={pane} tabIndex={-1} className={classes(styles.layer, !interactive && styles.settling)}>
            {built && (
              <RecoveryBoundary>
                <LazyView of={drawerContent} {...{ drawer, open, section, warmStorage, paneColor }} />
              </RecoveryBoundary>
            )}
          </div>
        </NativeSurfaceRevealed>
        <NativeSurfaceForeground>
          <div className={styles.layer} inert={open} onFocusCapture={noteScreenFocus}>
            {children}
          </div>
          {open && (
            <div
              {...CLOSES_FROM_BESIDE}
              aria-hidden
              className={styles.dismiss}
              data-testid="profile-foreground-dismiss"
              onClick={drawer.close}
            />
          )}
        </NativeSurfaceForeground>
      </NativeSurfaceHost>
    </ProfileSidebarProvider>
  );
}

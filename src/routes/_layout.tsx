/*
 * Builds the navigation over the browser's history, and the tree of providers that surrounds the
 * current screen. The frame function runs first: it marks the cold start, creates the navigation,
 * and hands over the root component together with the function that stops the router. Once that
 * root is mounted, the database provider opens the notebook and passes its database to the
 * read-ahead step before the route stack is built. The read-ahead and the screens share one
 * navigation object, so both see the same router.
 */
import { useEffect } from "react";
import { closeFromBesideFrame } from "@/design/layers/pressBeside";
import { ThemeProvider } from "@/design/theme/ThemeProvider";
import { useReduceTransparency } from "@/design/useReduceTransparency";
import { beginTransition } from "@/diagnostics/transitionProbes";
import { readListAhead } from "@/home/list/conversationList";
import { holdIdleWorkForFirstRows } from "@/home/list/firstRows";
import { firstLaunchIsOver } from "@/home/startUpRouting";
import { IncomingShareHost } from "@/media/share/IncomingShareHost";
import { clickWhileGliding } from "@/platform/input/glidingTaps";
import { holdRepeatedTaps } from "@/platform/input/repeatedTaps";
import { markRestingLists } from "@/platform/input/restingLists";
import { scrollFromAnywhere } from "@/platform/input/strayWheel";
import { openBrowserRouter } from "@/platform/routing/browserRouter";
import type { Router } from "@/platform/routing/router";
import { ProfileSidebarShell } from "@/profile/drawer/ProfileSidebarShell";
import type { DatabaseClient } from "@/repositories/client";
import { AppIdentity } from "@/shell/AppIdentity";
import { createFrame } from "@/shell/boot/createFrame";
import type { Frame } from "@/shell/boot/frame";
import { DatabaseProvider } from "@/shell/DatabaseProvider";
import { createNavigation, type Navigation, NavigationContext } from "@/shell/navigation/navigation";
import { RouteStack } from "@/shell/navigation/RouteStack";
import { offerUpdate } from "@/shell/offerUpdate";
import { announceDamage } from "@/shell/recovery/damagedNotebook";
import { DeletionWatch } from "@/shell/recovery/deletedNotebook";
import { announceMissingParts } from "@/shell/recovery/missingParts";
import { OpenRecovery } from "@/shell/recovery/OpenRecovery";
import { RecoveryBoundary } from "@/shell/recovery/RecoveryBoundary";
import { SpatialNavigationProvider } from "@/shell/SpatialNavigation";
import { TouchTraceRoot } from "@/shell/touchTrace/TouchTraceRoot";
import { LocalFolderSync } from "@/storage/folderCopy/LocalFolderSync";
import { OverlayHosts } from "@/surfaces/OverlayHosts";
import { redirectSystemPath } from "./+native-intent";
import { routeTable } from "./+table";

/**
 * The import stands inside the function, so this code is fetched only when the provider asks for
 * it.
 */
const loadAssetKeeping = async () => (await import("@/media/assetKeeping")).assetKeeping;

function readAhead({ state }: Router, db: DatabaseClient): void {
  // The path is looked up when the database opens, not at launch. A start on a conversation's
  // address therefore skips the reading, as does a first launch that isn't over.
  if (state.getSnapshot().top.pathname === "/" && firstLaunchIsOver()) readListAhead(db);
}

/** What stands around every screen, from the outside in. */
function RootLayout({ navigation }: { navigation: Navigation }) {
  // Keeps the one shared listener open, so that later readers needn't ask the browser again.
  useReduceTransparency();
  // These functions are themselves the effects, so whatever they return serves as their cleanup.
  // The empty lists start them when the layout mounts, without waiting for the database, and keep
  // later renders from starting them again.
  useEffect(clickWhileGliding, []);
  useEffect(holdRepeatedTaps, []);
  useEffect(markRestingLists, []);
  useEffect(scrollFromAnywhere, []);
  useEffect(announceMissingParts, []);
  useEffect(announceDamage, []);
  useEffect(offerUpdate, []);
  useEffect(closeFromBesideFrame, []);
  // The folder sync and the deletion watch need the database but stand outside the recovery
  // boundary, so a failing screen leaves them mounted. The app's name stands outside the database
  // provider and doesn't wait for it.
  return (
    <ThemeProvider>
      <TouchTraceRoot>
        <DatabaseProvider
          loadAssetKeeping={loadAssetKeeping}
          onOpen={(db) => readAhead(navigation.router, db)}
          renderError={(error, retry) => <OpenRecovery error={error} retry={retry} />}
        >
          <NavigationContext value={navigation}>
            <RecoveryBoundary>
              <OverlayHosts>
                <ProfileSidebarShell>
                  <SpatialNavigationProvider>
                    <RouteStack />
                  </SpatialNavigationProvider>
                </ProfileSidebarShell>
                <IncomingShareHost />
              </OverlayHosts>
            </RecoveryBoundary>
          </NavigationContext>
          <LocalFolderSync />
          <DeletionWatch />
        </DatabaseProvider>
        <AppIdentity />
      </TouchTraceRoot>
    </ThemeProvider>
  );
}

/** Opens the page's address. The module itself does nothing: the build keeps parts for other pages in the same file. */
export function openFrame(): Frame {
  // Comes before the router is made, so that this work counts too. The database provider later
  // adds its "database_ready" step under the same name.
  beginTransition("cold_start");
  let leaveHistory = () => {};
  const navigation = createNavigation(routeTable, (config) => {
    const { router, stop } = openBrowserRouter({
      ...config,
      redirectSystemPath,
      oneTimeParams: ["spatialEntry", "nativePreviewToken", "stress"],
    });
    // createFrame below receives the value of this variable, not the variable. The callback must
    // have run by then, or the frame would keep the empty function and a notice could not detach
    // the history.
    leaveHistory = stop;
    return router;
  });
  holdIdleWorkForFirstRows(navigation.router);
  return createFrame(() => <RootLayout navigation={navigation} />, leaveHistory);
}

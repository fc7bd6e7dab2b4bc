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
import { ProfileSidebarShell } from "@/profile/drawer/ProfileSidebarShell";
import type { DatabaseClient } from "@/repositories/client";
import { AppIdentity } from "@/shell/AppIdentity";
import { createFrame } from "@/shell/boot/createFrame";
import { DatabaseProvider } from "@/shell/DatabaseProvider";
import { createNavigation, NavigationContext } from "@/shell/navigation/navigation";
import { RouteStack } from "@/shell/navigation/RouteStack";
import { announceDamage } from "@/shell/recovery/damagedNotebook";
import { announceMissingParts } from "@/shell/recovery/missingParts";
import { OpenRecovery } from "@/shell/recovery/OpenRecovery";
import { RecoveryBoundary } from "@/shell/recovery/RecoveryBoundary";
import { SpatialNavigationProvider } from "@/shell/SpatialNavigation";
import { TouchTraceRoot } from "@/shell/touchTrace/TouchTraceRoot";
import { UpdateOffer } from "@/shell/UpdateOffer";
import { LocalFolderSync } from "@/storage/folderCopy/LocalFolderSync";
import { OverlayHosts } from "@/surfaces/OverlayHosts";
import { redirectSystemPath } from "./+native-intent";
import { routeTable } from "./+table";

beginTransition("cold_start");

const navigation = createNavigation(
  routeTable,
  (config) =>
    openBrowserRouter({
      ...config,
      redirectSystemPath,
      oneTimeParams: ["spatialEntry", "nativePreviewToken", "stress"],
    }).router,
);

holdIdleWorkForFirstRows(navigation.router);

const loadAssetKeeping = async () => (await import("@/media/assetKeeping")).assetKeeping;

function readAhead(db: DatabaseClient): void {
  if (navigation.router.state.getSnapshot().top.pathname === "/" && firstLaunchIsOver()) readListAhead(db);
}

/** What stands around every screen, from the outside in. */
export function RootLayout() {
  // Keeps the one shared listener open, so that later readers needn't ask the browser again.
  useReduceTransparency();
  useEffect(clickWhileGliding, []);
  useEffect(holdRepeatedTaps, []);
  useEffect(markRestingLists, []);
  useEffect(scrollFromAnywhere, []);
  useEffect(announceMissingParts, []);
  useEffect(announceDamage, []);
  useEffect(closeFromBesideFrame, []);
  return (
    <ThemeProvider>
      <TouchTraceRoot>
        <DatabaseProvider
          loadAssetKeeping={loadAssetKeeping}
          onOpen={readAhead}
          renderError={(error, retry) => <OpenRecovery error={error} retry={retry} />}
        >
          <NavigationContext value={navigation}>
            <RecoveryBoundary>
              <OverlayHosts>
                <ProfileSidebarShell>
                  <SpatialNavigationProvider>
                    <RouteStack />
                    <UpdateOffer />
                  </SpatialNavigationProvider>
                </ProfileSidebarShell>
                <IncomingShareHost />
              </OverlayHosts>
            </RecoveryBoundary>
          </NavigationContext>
          <LocalFolderSync />
        </DatabaseProvider>
        <AppIdentity />
      </TouchTraceRoot>
    </ThemeProvider>
  );
}

export const frame = createFrame(RootLayout);

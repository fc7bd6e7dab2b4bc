import { lazyComponent } from "@/design/LazyView";

/** Outside the first script. The home fetches it ahead, once its list is drawn. */
export const drawerContent = lazyComponent(
  async () => (await import("./ProfileSidebarBase")).ProfileSidebarBase,
);

import { useRouter } from "./navigation/navigation";

/** Stands in for the profile drawer's context: showing it opens the settings. */
export function useProfileSidebarStandIn(): { show(): void } {
  const router = useRouter();
  return { show: () => router.push("/settings") };
}

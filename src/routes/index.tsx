/*
 * Draws the home unless the start-up hook answers "nothing", and adds the lazily loaded intro
 * sheet when the answer is "sheet".
 */
import { LazyView, lazyComponent } from "@/design/LazyView";
import { Home } from "@/home/Home";
import { useStartUpRouting } from "@/home/useStartUpRouting";

const introSheet = lazyComponent(async () => (await import("@/onboarding/IntroSheet")).IntroSheet);

export default function Index() {
  const { shown, closeSheet } = useStartUpRouting();
  return (
    <>
      {shown !== "nothing" && <Home />}
      {shown === "sheet" && <LazyView of={introSheet} onMissing={() => {}} onClose={closeSheet} />}
    </>
  );
}

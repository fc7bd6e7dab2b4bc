export { IntroScenes as default } from "@/onboarding/IntroScenes";

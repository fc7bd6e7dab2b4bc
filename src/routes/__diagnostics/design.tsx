export { Gallery as default } from "@/labs/design/Gallery";

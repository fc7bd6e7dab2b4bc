export { Gallery as default } from "@/diagnostics/labs/design/Gallery";

import { defineConfig } from "vite";
import { appConfig } from "./tools/appConfig.ts";

export default defineConfig(({ mode }) => appConfig(mode !== "production"));

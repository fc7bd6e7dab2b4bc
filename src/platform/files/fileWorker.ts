import { serveCalls } from "../worker/rpc";
import { privateFiles } from "./privateFiles";

// A worker of its own, so that the database never waits for a copy.
serveCalls(self, privateFiles);

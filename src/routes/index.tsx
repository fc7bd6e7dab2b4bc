import { Home } from "@/home/Home";
import { useStartUpRouting } from "@/home/useStartUpRouting";

export default function Index() {
  return useStartUpRouting() ? <Home /> : null;
}

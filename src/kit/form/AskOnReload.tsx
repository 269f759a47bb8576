import { useAskOnReload } from "./useAskOnReload";
import { useForm } from "./useForm";

/** For a longer form whose input no storage gets. The browser asks before a reload loses it. */
export function AskOnReload() {
  useAskOnReload(useForm<object>().isDirty);
  return null;
}

import { useEffect, useState, useSyncExternalStore, type ComponentType } from "react";
import { loadTexts } from "@/i18n/config";
import { shownPrompt, watchPrompt, type OpenPrompt } from "./sca-prompts";

/** Stands above the router. The check's code and texts load when somebody is first asked. */
export function ScaPromptHost() {
  const prompt = useSyncExternalStore(watchPrompt, shownPrompt);
  const [loaded, setLoaded] = useState<{ ScaDialog: ComponentType<{ prompt: OpenPrompt }> }>();
  useEffect(() => {
    if (prompt)
      Promise.all([import("./ScaDialog"), loadTexts(["banking", "vaultSca"])]).then(
        ([module]) => setLoaded(module),
        prompt.reject,
      );
  }, [prompt]);
  return prompt && loaded && <loaded.ScaDialog key={prompt.id} prompt={prompt} />;
}

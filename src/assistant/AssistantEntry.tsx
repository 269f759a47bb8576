import { Suspense, useEffect, useState, useSyncExternalStore } from "react";
import { readAgentPanelOpen, writeAgentPanelOpen } from "@/kernel/frame/agent-panel-state";
import { topModal, watchModals } from "@/kit/dialogs/modal-stack";
import { ErrorBoundary } from "@/kit/status/ErrorBoundary";
import { lazyPart } from "@/kit/lazy-part";
import { useAssistantPrompt } from "./open-assistant";
import { Launcher, type Activity } from "./panel/Launcher";

const AgentPanel = lazyPart(async () => (await import("./panel/AgentPanel")).AgentPanel, ["agent", "pipeline"]);

/** The launcher and, from its first opening on, the panel: runs go on while it is closed. Key it by the user. */
export function AssistantEntry({ userId }: { userId: string }) {
  const [state, setState] = useState<"unused" | "restored" | "open" | "closed">(() =>
    readAgentPanelOpen(userId) ? "restored" : "unused",
  );
  const [activity, setActivity] = useState<Activity>();
  const isOpen = state === "restored" || state === "open";
  if (useAssistantPrompt() !== null && !isOpen) setState("open");

  // What waits for an answer can't be reached behind a dialog, such as the one that it is about.
  const isDialogOpen = useSyncExternalStore(watchModals, () => !!topModal());
  const isBehindDialog = isDialogOpen && activity === "waiting";
  const [wasBehindDialog, setWasBehindDialog] = useState(false);
  if (isBehindDialog !== wasBehindDialog) {
    setWasBehindDialog(isBehindDialog);
    // Somebody is typing there: it opens without the focus, and not as by a press.
    if (isBehindDialog && !isOpen) setState("restored");
  }

  useEffect(() => {
    if (state === "open" || state === "closed") writeAgentPanelOpen(state === "open", userId);
  }, [state, userId]);

  return (
    <>
      {!isOpen && <Launcher activity={activity} takesFocus={state === "closed"} onOpen={() => setState("open")} />}
      {state !== "unused" && (
        <ErrorBoundary>
          <Suspense>
            <AgentPanel
              userId={userId}
              isOpen={isOpen}
              takesFocus={state === "open"}
              isBesideDialog={isBehindDialog}
              onClose={() => setState("closed")}
              onActivity={setActivity}
            />
          </Suspense>
        </ErrorBoundary>
      )}
    </>
  );
}

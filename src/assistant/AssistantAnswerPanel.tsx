/*
 * Shows one prompt in a drawer and streams the assistant's answer below it. The answer starts its
 * request in an effect, adds each piece of text as it arrives, and goes from writing to done or
 * failed. A retry is passed up to the panel, which gives the answer a new key.
 */
import { useEffect, useState } from "react";
import { useTranslation } from "react-i18next";
import { readRecord } from "@/kernel/api/loose-values";
import { AssistantMark } from "@/kit/icons/AssistantMark";
import { Drawer } from "@/kit/dialogs/Drawer";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { streamTurn } from "./agent-stream";
import { closeAssistant } from "./open-assistant";
import { pageContextOf } from "./page-context";

/** One question to the assistant, with its answer as it is written. */
export function AssistantAnswerPanel({ prompt }: { prompt: string }) {
  const { t } = useTranslation("home");
  // Counts the retries and serves as the answer's key: each retry mounts a fresh answer, so the
  // old text is dropped and the request is sent again.
  const [attempt, setAttempt] = useState(0);
  return (
    <Drawer open title={t("assistant.title")} onClose={closeAssistant}>
      <p className="tw:mb-4 tw:ml-8 tw:rounded-card tw:bg-sunken tw:px-3 tw:py-2">{prompt}</p>
      <Answer key={attempt} prompt={prompt} onRetry={() => setAttempt(attempt + 1)} />
    </Drawer>
  );
}

function Answer({ prompt, onRetry }: { prompt: string; onRetry: () => void }) {
  const { t } = useTranslation("home");
  const [text, setText] = useState("");
  const [state, setState] = useState<"writing" | "done" | "failed">("writing");

  useEffect(() => {
    const leaving = new AbortController();
    async function read() {
      for await (const { event, data } of streamTurn(
        { prompt, stage: "admin_agent", context: pageContextOf() },
        leaving.signal,
      )) {
        if (event === "done") return "done";
        if (event === "text_delta") setText((before) => before + String(readRecord(data).text ?? ""));
      }
      // A stream that closes without "done" was cut short, so it counts as failed even if text has
      // arrived.
      return "failed";
    }
    // Leaving aborts the request, which can make the reading reject; that is no failure to show.
    read().then(setState, () => !leaving.signal.aborted && setState("failed"));
    return () => leaving.abort();
  }, [prompt]);

  if (state === "failed") return <RetryPanel title={t("assistant.failed")} onRetry={onRetry} />;
  return (
    <div role="log" aria-busy={state === "writing"} className="tw:flex tw:gap-2.5">
      <AssistantMark isActive={state === "writing"} />
      <p className="tw:min-w-0 tw:pt-0.5 tw:whitespace-pre-line tw:wrap-anywhere">{text}</p>
    </div>
  );
}

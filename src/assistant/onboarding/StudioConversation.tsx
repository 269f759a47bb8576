import { useEffect, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Input } from "@/kit/inputs/Input";
import type { AssistantTabs } from "../assistant-tabs";
import { useTabsState } from "../useAssistantTabs";

export function StudioConversation({ store, opening }: { store: AssistantTabs; opening: string }) {
  const { t } = useTranslation("agent");
  const tab = useTabsState(store, () => store.tab());
  const [text, setText] = useState("");
  const log = useRef<HTMLDivElement>(null);
  useEffect(() => void (log.current && (log.current.scrollTop = log.current.scrollHeight)));
  function send(): void {
    if (!text.trim() || tab?.runId) return;
    store.ask(text);
    setText("");
  }
  return (
    <>
      <div
        ref={log}
        role="log"
        className="tw:flex tw:min-h-48 tw:grow tw:basis-0 tw:flex-col tw:gap-3 tw:overflow-y-auto"
      >
        {!tab?.log.length && <p>{opening}</p>}
        {tab?.log.map(
          (entry) =>
            ("text" in entry || "message" in entry) && (
              <p key={entry.id}>{"text" in entry ? entry.text : entry.message}</p>
            ),
        )}
      </div>
      <form
        className="tw:flex tw:gap-2"
        onSubmit={(event) => {
          event.preventDefault();
          send();
        }}
      >
        <Input
          aria-label={t("onboarding.message")}
          placeholder={t("onboarding.placeholder")}
          autoComplete="off"
          value={text}
          onChange={({ target }) => setText(target.value)}
          className="tw:min-w-0 tw:grow"
        />
        <Button type="submit" variant="tertiary" disabled={!text.trim() || !!tab?.runId}>
          {t("composer.send")}
        </Button>
      </form>
    </>
  );
}

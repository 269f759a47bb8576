/*
 * Draws one answer of the assistant, with an optional advisory below it and, for long or sectioned
 * texts, a button that opens it in a large dialog. The log view renders the text whole, while the
 * dialog splits it at its second-level headings into sections that fold. Both draw from the same
 * text property, so a dialog opened during streaming grows along with the answer. Whether the
 * dialog is open is state of the single answer.
 */
import { Maximize2 } from "lucide-react";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { cn } from "@/kit/cn";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { AssistantMark } from "@/kit/icons/AssistantMark";
import { Icon } from "@/kit/icons/Icon";
import { Callout } from "@/kit/status/Callout";
import { sentences } from "@/kit/values/sentences";
import type { EntryOf } from "../../conversation/log-entry";
import type { AnswerAdvisory } from "../../protocol/run-records";
import { hasMovedPage } from "./AnswerLink";
import { AnswerMarkdown } from "./AnswerMarkdown";
import { splitAnswerSections } from "./markdown";

/**
 * In UTF-16 units of the Markdown source, marks included. A text of exactly 800 gets no button on
 * its length alone, but a line that starts with "## " earns one at any length.
 */
const LONG_ANSWER = 800;

export function Answer({
  entry: { text, advisory },
  isStreaming,
}: {
  entry: EntryOf<"thinking">;
  isStreaming: boolean;
}) {
  const { t } = useTranslation("agent");
  const [isInCanvas, setInCanvas] = useState(false);
  return (
    <div className="tw:flex tw:gap-2.5">
      <AssistantMark isActive={isStreaming} />
      <div className="tw:flex tw:min-w-0 tw:grow tw:flex-col tw:gap-2 tw:pt-0.5">
        <AnswerMarkdown text={text} />
        {advisory && <AdvisoryNote {...advisory} />}
        {(text.length > LONG_ANSWER || /^##\s/m.test(text)) && (
          <Button
            variant="tertiary"
            size="xs"
            fitContent
            startIcon={<Maximize2 size={12} />}
            onClick={() => setInCanvas(true)}
          >
            {t("canvas.open")}
          </Button>
        )}
      </div>
      {isInCanvas && <AnswerCanvas text={text} onClose={() => setInCanvas(false)} />}
    </div>
  );
}

/**
 * Every level other than "material" gets the standard text, without the topic.
 */
function AdvisoryNote({ level, topic = "" }: AnswerAdvisory) {
  const { t } = useTranslation("agent", { keyPrefix: "advisory" });
  // A topic of mere spaces counts as none, so the sentence that names a topic is never filled with
  // a blank.
  const lead = t(topic.trim() ? "materialLead" : "materialLeadNoTopic", { topic: topic.trim() });
  return (
    <Callout iconName="warning" role="note" className="tw:text-sm">
      <p>{level === "material" ? sentences(lead, t("notFinancialAdvice")) : t("standardLead")}</p>
    </Callout>
  );
}

function AnswerCanvas({ text, onClose }: { text: string; onClose: () => void }) {
  const { t } = useTranslation("agent");
  // "Hi", "## A", "x" on three lines give the preamble "Hi" and one section A with the body "x". A
  // "## " line inside a code fence starts no section.
  const { preamble, sections } = splitAnswerSections(text);
  // A click on a link reaches the link's own handler first and then bubbles to the div below. If
  // the router took it, the page behind has changed and the dialog closes; external links and
  // modified clicks leave it open.
  return (
    <BaseModal isOpen destroyOnClose size="xl" title={t("canvas.title")} onClose={onClose}>
      <div
        role="presentation"
        onClick={(click) => hasMovedPage(click) && onClose()}
        className="tw:mx-auto tw:flex tw:max-w-205 tw:flex-col tw:gap-4 tw:py-4 tw:leading-relaxed"
      >
        {preamble.trim() && <AnswerMarkdown text={preamble} />}
        {sections.map((section, index) => (
          <CanvasSection key={index} {...section} />
        ))}
      </div>
    </BaseModal>
  );
}

function CanvasSection({ heading, body }: { heading: string; body: string }) {
  // Kept per section, and the sections are keyed by position, so one that the user has folded
  // stays folded while more text arrives at the end.
  const [isExpanded, setExpanded] = useState(true);
  return (
    <section>
      <button
        type="button"
        aria-expanded={isExpanded}
        onClick={() => setExpanded(!isExpanded)}
        className="tw:flex tw:w-full tw:items-center tw:gap-1.5 tw:text-left tw:text-lg tw:font-semibold"
      >
        <Icon name="caret-down" size={12} className={cn(!isExpanded && "tw:-rotate-90")} />
        <span className="tw:truncate">{heading}</span>
      </button>
      {isExpanded && (
        <div className="tw:pt-1 tw:pl-4.5">
          <AnswerMarkdown text={body} />
        </div>
      )}
    </section>
  );
}

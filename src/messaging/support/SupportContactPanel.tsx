/*
 * Fills the column beside a support thread with who the contact is, what was done to the thread,
 * and a summary that can be folded. The contact card leaves out facts that are missing and shows
 * the audit list folded, if there is one. The summary card measures its own paragraph to find out
 * whether a button for more text is needed.
 */
import { useLayoutEffect, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { cn } from "@/kit/cn";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { InlineAvatar } from "@/kit/display/InlineAvatar";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { CollapsibleSection } from "@/kit/layout/CollapsibleSection";
import { contactNameOf, type SupportThreadDetail } from "../support-thread";

export function SupportContactPanel({ detail }: { detail: SupportThreadDetail }) {
  const { t } = useTranslation("supportInbox");
  const format = useFormat();
  const name = contactNameOf(detail) || t("unknownContact");
  // The keys double as the last part of the label's translation key, and their order is the order
  // on screen. An empty value is falsy and gets no row.
  const facts = {
    email: detail.contactEmail && <Address email={detail.contactEmail} />,
    phone: detail.contactPhone,
    opened: detail.openedAt && format.moment(detail.openedAt),
  };
  return (
    <Card title={t("contact.title")} contentClassName="tw:flex tw:flex-col tw:gap-4 tw:wrap-anywhere">
      <div className="tw:flex tw:items-center tw:gap-3 tw:font-medium">
        <InlineAvatar ariaHidden name={name} size={32} />
        {name}
      </div>
      <DefinitionList className="tw:flex tw:flex-col tw:gap-3">
        {Object.entries(facts).map(
          ([fact, value]) =>
            value && (
              <DefinitionItem key={fact} label={t(`contact.${fact}`)}>
                {value}
              </DefinitionItem>
            ),
        )}
      </DefinitionList>
      {detail.audit.length > 0 && (
        <CollapsibleSection title={t("audit.title")} defaultOpen={false}>
          <ol className="tw:flex tw:flex-col tw:gap-2 tw:text-sm">
            {detail.audit.map(({ id, action, actorLabel, createdAt }) => (
              <li key={id}>
                <p>{t(`audit.actions.${action}`, { defaultValue: action })}</p>
                <p className="tw:text-xs tw:text-ink-soft">
                  {[actorLabel, format.moment(createdAt)].filter(Boolean).join(" · ")}
                </p>
              </li>
            ))}
          </ol>
        </CollapsibleSection>
      )}
    </Card>
  );
}

/** Where it is too long for its line, it goes on after the "@". */
function Address({ email }: { email: string }) {
  const at = email.indexOf("@") + 1;
  return (
    <>
      {email.slice(0, at)}
      <wbr />
      {email.slice(at)}
    </>
  );
}

export function SupportSummaryCard({ text }: { text: string }) {
  const { t } = useTranslation("supportInbox");
  const paragraph = useRef<HTMLParagraphElement>(null);
  const [isExpanded, setExpanded] = useState(false);
  // Measured from the page, not worked out from the text, since the number of lines depends on the
  // width of the card.
  const [overflows, setOverflows] = useState(false);
  // Runs again for a new text because the clamped paragraph can keep its size when its words
  // change, and the old observer would then report nothing. A new observer reports once as soon as
  // it starts.
  useLayoutEffect(() => {
    const element = paragraph.current;
    if (!element || !text) return;
    // The spare pixel allows for rounding: 61 against 60 is no overflow, 96 against 60 is. Once
    // expanded, the paragraph fits and this turns false, which is why the button is also shown
    // while isExpanded is true. Otherwise there would be no way to fold the text again.
    const observer = new ResizeObserver(() => setOverflows(element.scrollHeight > element.clientHeight + 1));
    observer.observe(element);
    return () => observer.disconnect();
  }, [text]);

  return (
    <Card title={t("conversation.summaryLabel")} icon={<Icon name="sparkle" />}>
      <p ref={paragraph} className={cn("tw:whitespace-pre-line tw:wrap-anywhere", !isExpanded && "tw:line-clamp-3")}>
        {text}
      </p>
      {(overflows || isExpanded) && (
        <button
          type="button"
          aria-expanded={isExpanded}
          className="tw:link tw:touch-area tw:mt-1 tw:self-start"
          onClick={() => setExpanded(!isExpanded)}
        >
          {isExpanded ? t("common:showLess") : t("common:showMore")}
        </button>
      )}
    </Card>
  );
}

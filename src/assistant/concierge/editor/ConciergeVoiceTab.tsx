/*
 * Draws the tab where a concierge widget gets its greeting, suggested messages, tone and
 * knowledge. Its fields write into the surrounding form by name, so nothing here saves: the
 * components read the live values with useForm to show how much of a limit is used. The topics
 * editor measures the knowledge as the text that will be stored, using the same helpers as the
 * form's validation, so hints and errors agree. External sources are queried separately and decide
 * which wording and attachment options appear.
 */
import { useQuery } from "@tanstack/react-query";
import { flushSync } from "react-dom";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { TextAreaField, ToggleField } from "@/kit/form/fields";
import { RowsField } from "@/kit/form/RowsField";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { Card } from "@/kit/layout/Card";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { Callout } from "@/kit/status/Callout";
import type { ConciergeWidget } from "../../concierge-widgets";
import { sourcesQuery } from "../sources/external-sources";
import { AttachDocumentButton, WidgetSources } from "../sources/WidgetSources";
import { byteSize } from "@/kit/values/byte-size";
import { isSplit, KB, LIMITS, writeKnowledgeBase } from "./widget-form";
import type { ConciergeWidgetFormValues, KnowledgeTopic } from "./widget-form";

const MOST_SUGGESTIONS = 6;
const SUGGESTION_LENGTH = 120;
/**
 * Compared with the trimmed text and shown as advice only: 28 characters give no hint, 29 do, and
 * the field still accepts up to SUGGESTION_LENGTH.
 */
const LONG_CHIP = 28;
/**
 * Half of LIMITS.knowledgeBytes, so the callout appears well before validation refuses the text.
 */
const LARGE_KNOWLEDGE = 32 * KB;
/**
 * Keys below "starters." in the translations; the translated text becomes the topic's category.
 */
const STARTERS = ["parking", "doorPolicy", "refunds", "hotels"];
const COLUMN = "tw:flex tw:flex-col tw:gap-4";

export function ConciergeVoiceTab({ widget }: { widget?: ConciergeWidget }) {
  const { t } = useTranslation("concierge");
  const { scope, welcomeMessage, toneOfVoice } = useForm<ConciergeWidgetFormValues>().values;
  // Undefined until the query has data. Until then the topics editor assumes that full text may be
  // quoted, and the attach button stays away because it needs both a saved widget and the loaded
  // sources.
  const sources = useQuery(sourcesQuery(widget?.manufacturerId ?? "")).data;
  return (
    <>
      <Card contentClassName={COLUMN}>
        <TextAreaField
          name="welcomeMessage"
          label={t("welcomeMessage")}
          placeholder={t("welcomeMessagePlaceholder")}
          hint={t("welcomeMessageHint", { used: byteSize(welcomeMessage), max: LIMITS.welcomeBytes })}
        />
        <SuggestedMessagesField />
        <ToggleField
          name="persistentSuggestions"
          label={t("persistentSuggestions")}
          hint={t("persistentSuggestionsHint")}
        />
        <TextAreaField
          name="toneOfVoice"
          label={t("toneOfVoice")}
          placeholder={t("toneOfVoicePlaceholder")}
          hint={t("toneOfVoiceHint", { used: byteSize(toneOfVoice), max: LIMITS.toneBytes })}
        />
      </Card>
      <Card title={t("knowledgeBase")} contentClassName={COLUMN}>
        <TopicsEditor mayQuote={sources?.referenceFullTextEnabled ?? true} />
        {widget && sources && <AttachDocumentButton widget={widget} mayQuote={sources.referenceFullTextEnabled} />}
        <ToggleField
          name="includeBrandwideExternalKnowledge"
          label={t("includeBrandwideExternalKnowledge")}
          hint={t("includeBrandwideExternalKnowledgeHint")}
        />
        <ToggleField
          name="includeBrandwideExternalSources"
          label={t("includeBrandwideExternalSources")}
          hint={t("includeBrandwideExternalSourcesHint")}
        />
      </Card>
      <WidgetSources kind="events" widget={widget} isPlatform={scope === "platform"} />
      <WidgetSources kind="knowledge" widget={widget} isPlatform={scope === "platform"} />
    </>
  );
}

function SuggestedMessagesField() {
  const { t } = useTranslation("concierge");
  // Counts rows, blank ones included, although blank suggestions are dropped when the payload is
  // built.
  const count = useForm<ConciergeWidgetFormValues>().values.suggestedMessages.length;
  return (
    <RowsField<string>
      name="suggestedMessages"
      label={t("suggestedMessages")}
      hint={count ? t("suggestionsUsed", { count, max: MOST_SUGGESTIONS }) : t("suggestionsEmpty")}
      newRow=""
      max={MOST_SUGGESTIONS}
      addLabel={t("addSuggestion")}
      removeLabel={(_, index) => t("removeSuggestion", { index: index + 1 })}
    >
      {(at, suggestion, index) => (
        <TextField
          name={at}
          aria-label={t("suggestionNumber", { index: index + 1 })}
          placeholder={t("suggestionPlaceholder")}
          maxLength={SUGGESTION_LENGTH}
          hint={suggestion.trim().length > LONG_CHIP && t("longChipHint")}
        />
      )}
    </RowsField>
  );
}

function TopicsEditor({ mayQuote }: { mayQuote: boolean }) {
  const { t } = useTranslation("concierge");
  const format = useFormat();
  const { values, set } = useForm<ConciergeWidgetFormValues>();
  const topics = values.knowledgeItems;
  // Measures the JSON, so names, keys, quotes and escapes take space too: a single topic "A" with
  // the content "B" already uses 32 bytes.
  const size = byteSize(writeKnowledgeBase(topics));
  // The limit shown for each topic falls from 64 KB to 16 KB as soon as a second topic has content
  // that isn't blank.
  const topicLimit = isSplit(topics) ? LIMITS.topicBytes : LIMITS.knowledgeBytes;
  // Rounds up to a tenth of a KB, so that a text just over a limit doesn't read as exactly at it:
  // 1025 bytes show as 1.1, and 1 byte as 0.1.
  const share = (used: number, max: number) => ({
    used: format.number(Math.ceil((used / KB) * 10) / 10),
    max: max / KB,
  });
  // A starter disappears while a topic has exactly its translated name, and comes back when that
  // topic is renamed or removed.
  const starters = STARTERS.map((key) => t(`starters.${key}`)).filter(
    (name) => !topics.some(({ category }) => category === name),
  );

  // The new row must be in the DOM before it can be focused, hence flushSync; with an ordinary
  // update the lookup would run too early. `topics` is still the list from before the change, so
  // its length is the new row's index: with two topics, the field is knowledgeItems.2.content. The
  // name starts filled in, so focus goes to the content.
  function startTopic(category: string) {
    flushSync(() => set("knowledgeItems", [...topics, { category, content: "" }]));
    document.getElementsByName(`knowledgeItems.${topics.length}.content`)[0]?.focus();
  }

  return (
    <>
      <SectionHeader level={3} title={t("knowledgeTeachTitle")} subtitle={t("knowledgeTeachBody")} />
      <div className="tw:flex tw:flex-wrap tw:gap-2 tw:empty:hidden">
        {starters.map((category) => (
          <Button
            key={category}
            variant="tertiary"
            size="xs"
            className="tw:rounded-full"
            onClick={() => startTopic(category)}
          >
            {category}
          </Button>
        ))}
      </div>
      <RowsField<KnowledgeTopic>
        name="knowledgeItems"
        hint={t("knowledgeSpaceUsed", share(size, LIMITS.knowledgeBytes))}
        newRow={{ category: "", content: "" }}
        addLabel={t("addTopic")}
        removeLabel={({ category }) => t("removeTopic", { topic: category.trim() || t("topicLabel") })}
      >
        {(at, { content }) => (
          <div className="tw:flex tw:flex-col tw:gap-3 tw:rounded-control tw:border tw:border-line tw:p-3">
            <TextField name={`${at}.category`} label={t("topicLabel")} placeholder={t("topicPlaceholder")} />
            <TextAreaField
              name={`${at}.content`}
              label={t("whatShouldConciergeKnow")}
              placeholder={t("topicContentPlaceholder")}
              hint={t("topicSpaceUsed", share(byteSize(content), topicLimit))}
            />
          </div>
        )}
      </RowsField>
      {size > LARGE_KNOWLEDGE && (
        <Callout iconName="info">{mayQuote ? t("knowledgeBaseLarge") : t("knowledgeBaseLargeSummaryOnly")}</Callout>
      )}
    </>
  );
}

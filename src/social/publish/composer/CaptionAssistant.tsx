/*
 * Asks the content assistant for captions and lists them inside the dialog that holds the request.
 * The form can be sent repeatedly, and each run replaces the suggestions of the one before. Taking
 * a caption passes it to the caller along with the id of its run, then closes the dialog.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useClientName } from "@/kernel/client-name";
import { FormDialog } from "@/kernel/form/FormDialog";
import { EventField } from "@/kernel/pickers/EventPicker";
import { Button } from "@/kit/actions/Button";
import { SelectField, TextAreaField } from "@/kit/form/fields";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { Callout } from "@/kit/status/Callout";
import type { MediaKind } from "../../media-kinds";
import { useContentAssistant } from "../../plans/useContentAssistant";

/**
 * "match_brand" is also the form's initial tone, so it has to stay among these.
 */
const TONES = ["match_brand", "hype", "informative", "playful"] as const;

interface CaptionAssistantProps {
  brandId: string;
  eventId: string;
  accountId?: number;
  mediaKind: MediaKind;
  onUse: (caption: string, contentJobId: string) => void;
  onClose: () => void;
}

/** On a phone the suggestions begin below the fold. */
const scrollTo = (suggestions: HTMLElement | null) => suggestions?.scrollIntoView({ block: "start" });

/** Has captions written, of which the user takes one. */
export function CaptionAssistant({ brandId, eventId, accountId, mediaKind, onUse, onClose }: CaptionAssistantProps) {
  const { t } = useTranslation("socialPublish", { keyPrefix: "composer.suggest" });
  // The id serves as the key of the suggestions block. A new run therefore mounts a new block,
  // which calls `scrollTo` again; with the same key the ref would fire only for the first run.
  const [written, setWritten] = useState<{ id: string; captions: string[] }>();
  const write = useContentAssistant(brandId, "captions", useAssistantWords());
  return (
    <FormDialog
      title={t("title")}
      draftName={false}
      staysWhileSubmitting={false}
      submitLabel={t(write.isPending ? "generating" : written ? "again" : "generate")}
      initialValues={{ eventId, topic: "", tone: "match_brand" }}
      onClose={onClose}
      onSubmit={async ({ eventId: event, topic, tone }, { keepEditing }) => {
        // The suggestions appear in this same dialog, so a successful submit mustn't end the
        // editing. It is called before the wait, while the submit is still being handled.
        keepEditing();
        // The picker's value is text: "42" becomes 42, and no choice becomes undefined, which
        // leaves the captions without an event.
        const request = { eventId: Number(event) || undefined, topic: topic.trim(), tone, mediaKind, accountId };
        const { id, result } = await write(request);
        // Reached only on success, so after a failed run the earlier captions are still there to
        // choose from.
        setWritten({ id, captions: result.captions });
      }}
    >
      <p className="tw:text-ink-soft">{t("intro")}</p>
      <EventField
        brandId={brandId}
        name="eventId"
        label={t("event")}
        hint={t("eventHint")}
        placeholder={t("eventPlaceholder")}
      />
      <TextAreaField
        name="topic"
        label={t("topic")}
        hint={t("topicHint")}
        placeholder={t("topicPlaceholder")}
        maxLength={500}
      />
      <SelectField
        name="tone"
        label={t("tone")}
        options={TONES.map((value) => ({ value, label: t(`tones.${value}`) }))}
      />
      {written && (
        <div key={written.id} ref={scrollTo} className="tw:flex tw:flex-col tw:gap-3" aria-live="polite">
          {written.captions.map((caption) => (
            <SurfaceCard key={caption} className="tw:flex tw:flex-col tw:items-start tw:gap-3">
              <p className="tw:whitespace-pre-line">{caption}</p>
              <Button
                variant="tertiary"
                size="sm"
                onClick={() => {
                  // The id goes with the caption so the caller can tell which run it came from.
                  onUse(caption, written.id);
                  onClose();
                }}
              >
                {t("use")}
              </Button>
            </SurfaceCard>
          ))}
          <Callout>{t("reviewReminder")}</Callout>
        </div>
      )}
    </FormDialog>
  );
}

/** Why the assistant has written nothing. */
export function useAssistantWords() {
  const { t } = useTranslation("socialPublish", { keyPrefix: "composer.suggest.errors" });
  const clientName = useClientName();
  // Two kinds of failure have their own sentence, one for access and one for status 429. `failure`
  // is the general one beside them.
  const failures = { access: t("access", { clientName }), 429: t("tooManyRequests") };
  return { failure: t("failed"), failures };
}

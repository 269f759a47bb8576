// What a message says, as fields of the form around them: `subject`, `preheader`, `body` and `smsBody`.
import { useRef } from "react";
import { useTranslation } from "react-i18next";
import { useEvent } from "@/kernel/events/event-query";
import { isDayUnknown } from "@/kernel/events/event-time";
import { Button } from "@/kit/actions/Button";
import { TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { typeOn } from "@/kit/inputs/type-on";
import type { RichTextHandle } from "@/kit/rich-text/RichTextEditor";
import { EmailBodyField } from "../classic/EmailBodyField";
import { isWholeEmail } from "../design-document";
import { countSms, withTag } from "../sms-count";

/**
 * The order matters: without an event `MergeTagBar` keeps just the first entry, so `first_name`
 * has to stay in front. Each entry is also the key of its label.
 */
const MERGE_TAGS = ["first_name", "event_name", "event_date", "event_time", "venue_name", "event_url"];
const MAX_SMS_LENGTH = 480;

export interface ContentProps {
  hasEvent: boolean;
  /** A draft may be saved unfinished: its checks say what is missing. */
  isDraft?: boolean;
}

function MergeTagBar({ withEventTags, onInsert }: { withEventTags: boolean; onInsert: (tag: string) => void }) {
  const { t } = useTranslation("messaging", { keyPrefix: "mergeTags" });
  // The event comes from the values of the form around the bar, so the tags follow an event that
  // is chosen while the form is open.
  const { data: event } = useEvent(useForm<{ eventId?: string | null }>().values.eventId);
  // "It won't be on {event_date}" would name no date any more.
  const isDateless = !!event && isDayUnknown(event);
  // `slice(0, undefined)` keeps all six tags, `slice(0, 1)` only `first_name`. An event whose day
  // is unknown loses the date and the time, which leaves four. Until the event has loaded
  // `isDateless` is false, so for a moment all six can be on offer.
  const tags = MERGE_TAGS.slice(0, withEventTags ? undefined : 1).filter(
    (tag) => !isDateless || !["event_date", "event_time"].includes(tag),
  );
  return (
    <fieldset aria-label={t("ariaLabel")} className="tw:flex tw:min-w-0 tw:flex-wrap tw:items-center tw:gap-1.5">
      <span className="tw:text-sm tw:text-ink-soft">{t("label")}</span>
      {tags.map((tag) => (
        <Button key={tag} variant="tertiary" size="xs" onClick={() => onInsert(`{${tag}}`)}>
          {t(`tags.${tag}`)}
        </Button>
      ))}
    </fieldset>
  );
}

/**
 * Needs a form whose values hold a `subject`, since its length is read for the hint. Without
 * `showBody` the tags go as well, because they are inserted through the body's editor; a body that
 * is a whole e-mail keeps its field but gets no tags.
 */
export function EmailContentFields({ hasEvent, isDraft, showBody = true }: ContentProps & { showBody?: boolean }) {
  const { t } = useTranslation("messaging", { keyPrefix: "editor.email" });
  const { values } = useForm<{ subject: string; body?: string }>();
  const editor = useRef<RichTextHandle>(null);
  return (
    <>
      <TextField
        name="subject"
        id="messaging-subject"
        label={t("subject")}
        hint={t("subjectHint", { count: values.subject.length })}
        placeholder={t("subjectPlaceholder")}
        maxLength={255}
        required={!isDraft}
      />
      <TextField
        name="preheader"
        id="messaging-preheader"
        label={t("preheader")}
        hint={t("preheaderHint")}
        placeholder={t("preheaderPlaceholder")}
        maxLength={255}
      />
      {showBody && (
        <EmailBodyField
          ref={editor}
          name="body"
          id="messaging-body"
          label={t("body")}
          placeholder={t("bodyPlaceholder")}
          height={360}
          required={!isDraft}
        />
      )}
      {showBody && !isWholeEmail(values.body ?? "") && (
        <MergeTagBar withEventTags={hasEvent} onInsert={(tag) => editor.current?.insertContent(tag)} />
      )}
    </>
  );
}

export function SmsBodyField({ hasEvent, isDraft }: ContentProps) {
  const { t } = useTranslation("messaging", { keyPrefix: "editor.sms" });
  const { values, set } = useForm<{ smsBody: string }>();
  const { characters, segments, unicodeCharacter } = countSms(values.smsBody);
  // A tag that would take the text past 480 characters is left out whole, not cut. The check is
  // needed here because a field's `maxLength` limits what is typed, not what code sets.
  function append(tag: string) {
    const longer = withTag(values.smsBody, tag);
    if (longer.length <= MAX_SMS_LENGTH) set("smsBody", longer);
    // Runs whether or not the tag fitted. The field is found by its id, which has to stay the same
    // as the one given to it below.
    typeOn(document.getElementById("messaging-sms") as HTMLTextAreaElement);
  }
  return (
    <div className="tw:flex tw:flex-col tw:gap-2">
      <TextAreaField
        name="smsBody"
        id="messaging-sms"
        label={t("label")}
        placeholder={t("placeholder")}
        rows={5}
        autoResize
        maxLength={MAX_SMS_LENGTH}
        required={!isDraft}
      />
      <p aria-live="polite" className="tw:text-sm tw:text-ink-soft">
        {t("counter", { characters, count: segments })}
        {unicodeCharacter && <span className="tw:block"> {t("unicode", { character: unicodeCharacter })}</span>}
      </p>
      <MergeTagBar withEventTags={hasEvent} onInsert={append} />
    </div>
  );
}

/*
 * Turns a suggestion into form values, lets the user change the fields that may be edited, and
 * hands back only the changes with the approval. draftOf makes the values and editsOf translates
 * them back, so the two must mirror each other in field names, media shape and time zone. Times
 * are shown as clock time in the draft's zone and returned as UTC moments. The lock version
 * travels through the form as a value without a visible field. Leaving with changes is guarded by
 * the surroundings if they pass onUnsaved, else by the form itself.
 */
import { useTranslation } from "react-i18next";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { AskOnLeaving } from "@/kernel/form/CreateBar";
import { TellUnsaved } from "@/kernel/form/TellUnsaved";
import { readDate } from "@/kernel/format/dates";
import { formatZonedDateTime, momentInZone } from "@/kernel/format/zoned-time";
import { parse } from "@/kernel/api/record";
import { Button } from "@/kit/actions/Button";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { Field } from "@/kit/form/Field";
import { DateField, TextAreaField } from "@/kit/form/fields";
import { useForm } from "@/kit/form/useForm";
import { AssistantSuggestion, type SuggestionEdits } from "./assistant-suggestion";
import { DraftAccountMultiSelect } from "../accounts/DraftAccountMultiSelect";
import { MediaField } from "../publish/composer/MediaField";
import { connectedOf, type SocialAccount } from "../accounts/social-accounts";
import { goesOutNow, mediaKindOf } from "./suggestion-rules";

/**
 * Counted as string length in UTF-16 units, so most emoji take two or more. Exactly 2200 still
 * passes.
 */
const LONGEST_CAPTION = 2200;
const MOST_ACCOUNTS = 10;

/** What the address says of the list in which the draft stands. */
const PLACE = ["tab", "kind", "event_id", "account_id", "done_status"];

/** The zone in which a draft's time is meant and shown. */
const zoneOf = ({ timeZone }: AssistantSuggestion) => timeZone ?? Intl.DateTimeFormat().resolvedOptions().timeZone;

/**
 * Fills every field whatever the kind of payload, with empty values for those that don't apply, so
 * the form has the same shape for posts and replies. A media file's kind becomes type here, and
 * whatever isn't a video counts as an image.
 */
function draftOf(suggestion: AssistantSuggestion) {
  const { payload, lockVersion } = suggestion;
  const post = payload.kind === "post" ? payload.post : undefined;
  // A draft that goes out at once starts with an empty date, even if its payload holds a time. The
  // stored time is read as UTC and only then shown in the draft's zone.
  const at = goesOutNow(suggestion) ? null : readDate(post?.scheduledAt, "UTC");
  return {
    version: lockVersion,
    caption: post?.caption ?? "",
    accountIds: post?.accountIds ?? [],
    media: (post?.media ?? []).map(({ kind, ...media }) => ({
      ...media,
      type: kind === "video" ? ("video" as const) : ("image" as const),
    })),
    scheduledAt: at ? formatZonedDateTime(zoneOf(suggestion), at).replace(" ", "T") : "",
    text: payload.kind === "reply" ? payload.reply.text : "",
  };
}
/**
 * Derived from draftOf, so a field added there is known to editsOf at once.
 */
type Draft = ReturnType<typeof draftOf>;

/**
 * Gets only the changed fields, and the absent ones stay undefined. For scheduledAt three cases
 * differ: undefined means untouched, an empty string becomes null and so removes the time, and a
 * clock time becomes a UTC moment. In a zone two hours ahead of UTC, 10:00 turns into 08:00Z.
 */
function editsOf({ caption, accountIds, media, scheduledAt, text }: Partial<Draft>, zone: string): SuggestionEdits {
  return {
    caption,
    accountIds,
    text,
    media: media?.map(({ type, ...file }) => ({ ...file, kind: type })),
    scheduledAt: scheduledAt === "" ? null : scheduledAt && momentInZone(scheduledAt, zone).toISOString(),
  };
}

interface DraftEditorProps {
  suggestion: AssistantSuggestion;
  accounts: readonly SocialAccount[];
  onApprove: (suggestion: AssistantSuggestion, edits: SuggestionEdits) => Promise<unknown>;
  onClose: () => void;
  /**
   * Where this is given, the surroundings learn of unsaved changes and do the asking; AskOnLeaving
   * is then not rendered, so nobody is asked twice.
   */
  onUnsaved?: (isUnsaved: boolean) => void;
}

/** Changes what the assistant has written, and approves it so. */
export function DraftEditor({ suggestion, accounts, onApprove, onClose, onUnsaved }: DraftEditorProps) {
  const { t } = useTranslation("socialAssistant", { keyPrefix: "editor" });
  // The same zone must serve for filling the field, checking it against now and turning it back,
  // or the time would shift on saving.
  const zone = zoneOf(suggestion);
  // Takes the field names of the server, such as account_ids, not those of the form. A suggestion
  // without a list of editable fields allows them all.
  const mayEdit = (field: string) => suggestion.editableFields?.includes(field) ?? true;
  const isPost = suggestion.payload.kind === "post";
  return (
    <Form
      aria-label={suggestion.title}
      className="tw:max-w-2xl"
      draftPlace={`suggestion/${suggestion.id}`}
      initialValues={draftOf(suggestion)}
      valuesOf={(copy) => draftOf(parse(AssistantSuggestion, copy))}
      onSubmit={async ({ version }, { changes }) => {
        // The version comes from the form, since the suggestion may have been refreshed while the
        // draft was open, and the edits belong to the version they were based on.
        await onApprove({ ...suggestion, lockVersion: version }, editsOf(changes, zone));
        // Reached only when the approval has succeeded. If onApprove rejects, the editor stays
        // open with what was typed.
        onClose();
      }}
    >
      {({ values }) => (
        <>
          {isPost && mayEdit("caption") && (
            <TextAreaField
              name="caption"
              label={t("caption")}
              rows={5}
              isFirst
              check={(text) => text.length > LONGEST_CAPTION && t("captionTooLong", { max: LONGEST_CAPTION })}
            />
          )}
          {isPost && mayEdit("media") && <MediaField kind="carousel" />}
          {isPost && mayEdit("account_ids") && (
            <Field<number[]> name="accountIds" label={t("accounts")} required={t("accountRequired")}>
              {({ value, set }) => (
                <DraftAccountMultiSelect
                  accounts={connectedOf(accounts)}
                  value={value}
                  onChange={set}
                  maxSelected={MOST_ACCOUNTS}
                  mediaKind={mediaKindOf(values.media.map(({ type }) => ({ kind: type })))}
                />
              )}
            </Field>
          )}
          {isPost && mayEdit("scheduled_at") && (
            <DateField
              name="scheduledAt"
              withTime
              usualTime="10:00"
              label={t("scheduledAt")}
              hint={t("scheduledHint", { timezone: zone })}
              check={(clock) => momentInZone(clock, zone) <= new Date() && t("scheduleInPast")}
            />
          )}
          {!isPost && mayEdit("text") && <TextAreaField name="text" label={t("text")} rows={4} isFirst required />}
          <div className="tw:flex tw:flex-wrap tw:gap-2">
            <SubmitButton size="sm">{t("approve")}</SubmitButton>
            <CancelButton onClose={onClose} />
          </div>
          {onUnsaved ? <TellUnsaved onUnsaved={onUnsaved} /> : <AskOnLeaving recordParams={PLACE} />}
        </>
      )}
    </Form>
  );
}

/**
 * A component of its own because useForm reads the form around it, so it has to be rendered inside
 * Form.
 */
function CancelButton({ onClose }: Pick<DraftEditorProps, "onClose">) {
  const { t } = useTranslation("socialAssistant", { keyPrefix: "editor" });
  const { t: discard } = useTranslation("social", { keyPrefix: "discard" });
  const { t: common } = useTranslation();
  const { isDirty, isSubmitting } = useForm();
  const { confirm, dialog } = useConfirm();
  async function close() {
    const request = { title: discard("title"), message: discard("body"), cancelLabel: discard("keep") };
    // An untouched draft closes without a question, as isDirty is tested first. Otherwise the
    // editor waits for the answer and stays open if the user keeps the changes.
    const isAgreed =
      !isDirty || (await confirm({ ...request, confirmLabel: common("discardChanges"), tone: "danger" }));
    if (isAgreed) onClose();
  }
  return (
    <>
      <Button variant="ghost" size="sm" disabled={isSubmitting} onClick={close}>
        {t("cancel")}
      </Button>
      {dialog}
    </>
  );
}

/*
 * Lets a user write a message, counts its recipients while they edit, and has them confirm it
 * before it goes out. The form mounts once the compose options have loaded. Its values are
 * mirrored into state outside FormDialog, turned into a preview request, debounced and queried,
 * and the resulting count steers the submit button and the notes. Submitting doesn't send anything
 * by itself: it returns a promise that stays pending while CheckDialog is open and is settled by
 * that dialog's outcome.
 */
import { useQuery } from "@tanstack/react-query";
import { useEffect, useEffectEvent, useState } from "react";
import { isToCome } from "@/artists/event-clock";
import { MomentField } from "@/artists/MomentField";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useDebouncedValue } from "@/kit/browser/useDebouncedValue";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { CheckboxGroupField, TagsField, ToggleField } from "@/kit/form/fields";
import type { FormHandle } from "@/kit/form/useForm";
import { DisclosurePanel } from "@/kit/layout/DisclosurePanel";
import { SectionTitle } from "@/kit/layout/SectionTitle";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { useCollection } from "@/workspace/useCollection";
import { organisations } from "../organisations";
import { isAnybodyChosen } from "./audience";
import { AudiencePicker } from "./AudiencePicker";
import { CheckDialog } from "./CheckDialog";
import { DraftTools } from "./DraftTools";
import { BlankNote, MessageFields } from "./MessageFields";
import { freshMessage, toPreviewRequest, type MessageDraft } from "./message-draft";
import { CHANNELS, composeOptionsQuery, previewQuery } from "./messages";
import type { ComposeOptions, RecipientPreview } from "./messages";
import { RecipientsPreview } from "./RecipientsPreview";
import { useMessagingLabels } from "./useMessagingLabels";
import { useSendMessage } from "./useSendMessage";

interface ComposeDialogProps {
  /** Offers the messages that a running show needs quickly. */
  isShowDay?: boolean;
  onClose: () => void;
}

/** Writes a message to the people at work, and sends it once its sender has checked who gets it. */
export function ComposeDialog({ isShowDay, onClose }: ComposeDialogProps) {
  const { t } = useMessagingLabels();
  const { id: eventId } = useOpenEvent();
  const options = useQuery(composeOptionsQuery(eventId));
  // The form waits for the options because its first draft is built from them. Until then the
  // dialog shows only the loading or error state.
  if (options.data) return <ComposeForm options={options.data} isShowDay={isShowDay} onClose={onClose} />;
  return (
    <BaseModal isOpen size="lg" title={t("compose.title")} onClose={onClose}>
      <LoadState of={options}>{() => null}</LoadState>
    </BaseModal>
  );
}

/**
 * The reason given when a submission ends without a send. It is made anew for each rejection and
 * bears the name the platform uses for aborted operations.
 */
const wentBack = () => new DOMException("The user went back to the message.", "AbortError");

/** A message that its sender is about to check, and how its form hears of the outcome. */
interface Checked {
  draft: MessageDraft;
  /**
   * The count at the moment of submitting, which CheckDialog starts from.
   */
  preview: RecipientPreview;
  /**
   * Ends the pending submission and closes the check: true resolves it, false rejects it.
   */
  settle: (isSent: boolean) => void;
}

function ComposeForm({ options, isShowDay, onClose }: ComposeDialogProps & { options: ComposeOptions }) {
  const { t } = useMessagingLabels();
  const { id: eventId } = useOpenEvent();
  // A copy of the form's values, kept here because the query and the submit button's props are
  // worked out outside the function that receives the form. It starts from the same
  // freshMessage(options) as initialValues, so the first count fits the form before Follow has
  // reported anything.
  const [draft, setDraft] = useState<MessageDraft>(() => freshMessage(options));
  // Undefined while no check is open. Setting it mounts CheckDialog.
  const [checked, setChecked] = useState<Checked>();
  const send = useSendMessage();
  // One organisation that isn't archived is enough. This decides only whether the note on outside
  // teams appears.
  const hasOutsideTeams = useCollection(organisations).rows.some(({ archived }) => !archived);
  const request = toPreviewRequest(draft);
  // The query uses this delayed request, so a burst of edits leads to one count, 300 ms after the
  // last of them, instead of one per keystroke.
  const asked = useDebouncedValue(request, 300);
  // Without a chosen audience or a channel there is nobody to count, and the query is told so.
  const isWanted = isAnybodyChosen(draft.audience) && draft.channels.length > 0;
  const count = useQuery(previewQuery(eventId, asked, isWanted));
  // The query may still hold data when the choice has been emptied. Dropping it here keeps an old
  // count off the button and out of the check.
  const preview = isWanted ? count.data : undefined;
  // Covers the debounce as well as the fetch. Right after an edit no fetch is running yet, but the
  // asked request already differs from the present one, and the old count would otherwise pass for
  // the new one. The two are compared as JSON because they can be different objects with the same
  // content.
  const isCounting = isWanted && (count.isFetching || JSON.stringify(asked) !== JSON.stringify(request));

  // Turns the check into an outcome for FormDialog: the promise stays open until settle is called.
  // The guard repeats the condition in isSubmitDisabled, so the two have to change together. A
  // missing preview and a count of 0 are both refused, as is a preview that is over the limit.
  const check = (values: MessageDraft) =>
    new Promise<void>((resolve, reject) => {
      // Enter sends the form too, while its button can't be pressed.
      if (isCounting || !preview?.count || preview.overLimit) return reject(wentBack());
      // The check is closed first in both cases. After a rejection the form is still mounted
      // underneath with what was written.
      const settle = (isSent: boolean) => {
        setChecked(undefined);
        if (isSent) resolve();
        else reject(wentBack());
      };
      // Holds on to the values and the preview as submitted, so a recount in the form behind
      // doesn't alter what is being confirmed.
      setChecked({ draft: values, preview, settle });
    });

  return (
    <>
      <FormDialog<MessageDraft>
        size="lg"
        title={t("compose.title")}
        initialValues={freshMessage(options)}
        submitLabel={preview?.count ? t("compose.review", { count: preview.count }) : t("compose.reviewNobody")}
        isSubmitDisabled={isCounting || !preview?.count || preview.overLimit}
        validate={({ isLater, scheduledFor }) => ({
          scheduledFor: isLater && !isToCome(scheduledFor) ? t("compose.whenToCome") : undefined,
        })}
        onSubmit={check}
        onClose={onClose}
      >
        {(form) => (
          <>
            <Follow form={form} onChange={setDraft} />
            <SectionTitle level={3} title={t("compose.who")} className="tw:text-base" />
            <AudiencePicker
              options={options}
              value={form.values.audience}
              onChange={(audience) => form.set("audience", audience)}
            />
            {hasOutsideTeams && <p className="tw:text-sm tw:text-ink-soft">{t("compose.outsideTeams")}</p>}
            {count.isError && isWanted ? (
              <LoadState of={count}>{() => null}</LoadState>
            ) : (
              <RecipientsPreview
                preview={preview}
                isCounting={isCounting}
                channels={form.values.channels}
                exclude={form.values.audience.exclude}
                onExclude={(exclude) => form.set("audience.exclude", exclude)}
              />
            )}
            {isWanted && !isCounting && preview?.count === 0 && (
              <Callout iconName="warning">{t("compose.nobodyInChoice")}</Callout>
            )}
            <SectionTitle level={3} title={t("compose.how")} className="tw:mt-2 tw:text-base" />
            <ChannelsField options={options} />
            <DraftTools options={options} isShowDay={isShowDay} />
            <MessageFields form={form} options={options} recipients={preview?.smsCount ?? 0} />
            {preview && <BlankNote draft={form.values} options={options} preview={preview} />}
            <MoreDetails form={form} options={options} />
            <p className="tw:text-sm tw:text-ink-soft">
              {options.replyTo && form.values.channels.includes("email")
                ? t("compose.replies", { address: options.replyTo })
                : t("compose.repliesNoAddress")}
            </p>
          </>
        )}
      </FormDialog>
      {checked && (
        <CheckDialog
          {...checked}
          options={options}
          send={send}
          onSent={() => checked.settle(true)}
          onBack={() => checked.settle(false)}
        />
      )}
    </>
  );
}

/** The people are counted by what the form holds. */
function Follow({ form, onChange }: { form: FormHandle<MessageDraft>; onChange: (draft: MessageDraft) => void }) {
  // Lets the effect call the latest onChange without depending on it, so a new function from the
  // parent doesn't make it run again.
  const tell = useEffectEvent(onChange);
  // Reports after rendering, since a component mustn't set its parent's state while it renders
  // itself. It also runs on mount, which passes on the form's first values.
  useEffect(() => tell(form.values), [form.values]);
  return null;
}

/**
 * Offers the channels and explains those that are closed. A closed channel stays in the list but
 * is disabled. Reasons are passed through a Set, so two channels that are closed for the same
 * reason give one callout, and a reason without a text of its own falls back to the unknown one.
 */
function ChannelsField({ options }: { options: ComposeOptions }) {
  const { t, channelLabel } = useMessagingLabels();
  const closed = CHANNELS.filter((channel) => !options.channels[channel].available);
  return (
    <div className="tw:flex tw:flex-col tw:gap-2">
      <CheckboxGroupField
        name="channels"
        isInline
        required={t("compose.chooseChannel")}
        options={CHANNELS.map((value) => ({ value, label: channelLabel(value), disabled: closed.includes(value) }))}
      />
      {[...new Set(closed.map((channel) => options.channels[channel].reason))].map((reason) => (
        <Callout key={reason}>{t([`unavailable.${reason}`, "unavailable.unknown"])}</Callout>
      ))}
    </div>
  );
}

/**
 * Holds the settings that few messages need, and starts unfolded when the draft is already set for
 * later. The countries field exists only while texts are chosen. Its tags are trimmed and put in
 * capitals, so " de" becomes "DE".
 */
function MoreDetails({ form, options }: { form: FormHandle<MessageDraft>; options: ComposeOptions }) {
  const { t, format } = useMessagingLabels();
  const { timezone } = useOpenEvent();
  const { isLater, channels } = form.values;
  return (
    <DisclosurePanel title={t("compose.more")} defaultOpen={isLater}>
      <div className="tw:flex tw:flex-col tw:gap-4">
        <ToggleField name="isLater" label={t("compose.sendLater")} hint={t("compose.sendLaterHelp")}>
          <MomentField usualTime="10:00" name="scheduledFor" label={t("compose.when", { timezone })} />
        </ToggleField>
        {channels.includes("sms") && (
          <TagsField
            allowSpaces={false}
            name="smsCountries"
            label={t("compose.smsCountries")}
            hint={t("compose.smsCountriesHelp", { countries: format.and(options.smsCountries) })}
            normalizeTag={(code) => code.trim().toUpperCase()}
          />
        )}
      </div>
    </DisclosurePanel>
  );
}

/*
 * Supplies the builder's three form steps: what sets a reply off, what it sends, and its limits.
 * The steps share one form through useForm and named fields, so a choice made in one decides what
 * another shows, as the trigger does for the variables a message may use. Changing the account or
 * the event clears the picks that belonged to the old one. The steps don't save anything; the only
 * state held here marks which message is being drafted.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FigureTextField } from "@/kernel/form/FigureInput";
import { EventField } from "@/kernel/pickers/EventPicker";
import { Field, FieldRow } from "@/kit/form/Field";
import { DateField, RadioField, TagsField, TextAreaField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { splitNames } from "@/kit/inputs/add-tags";
import { DisclosurePanel } from "@/kit/layout/DisclosurePanel";
import { TicketsField } from "@/tickets/TicketPicker";
import type { MessageVariable } from "./flow-describe";
import { ACTION_TYPES, TRIGGER_TYPES, type ActionType, type TriggerType } from "./flow-vocabulary";
import { PostMultiSelect } from "../posts/PostMultiSelect";
import { accountHasCapabilities, type SocialAccount } from "../accounts/social-accounts";
import { SocialAccountSelector } from "../accounts/SocialAccountSelector";
import { useContentAssistant } from "../plans/useContentAssistant";
import { MessageTemplateField } from "./MessageTemplateField";
import {
  hasPublicReplies,
  hasTicketTypes,
  messagesOf,
  MOST_POSTS,
  needsEvent,
  usesWords,
  type MessageName,
  type WorkflowFormValues,
} from "./workflow-form";

interface StepProps {
  brandId: string;
  accounts: readonly SocialAccount[];
}

/** Why the chosen account can't do this; nothing where it can, or where none is chosen yet. */
function useInability(accounts: readonly SocialAccount[]) {
  // The reasons are the same texts that the template gallery shows for a template that can't be
  // used.
  const { t } = useTranslation("socialWorkflows", { keyPrefix: "gallery.unavailable" });
  const { values } = useForm<WorkflowFormValues>();
  const account = accounts.find(({ id }) => id === values.accountId);
  // Undefined means that the account can do it. The one result serves three purposes in the radio
  // fields: the option's description, its disabled state and the field's validation error.
  return (type: TriggerType | ActionType) => {
    // Without an account nothing is blocked, so the types can be looked through first; the account
    // field's own check still asks for one.
    if (!account) return undefined;
    // The prefix covers triggers and actions alike: story_reply, story_mention and
    // story_mention_thanks all need the stories capability.
    if (type.startsWith("story_") && !accountHasCapabilities(account, ["stories"])) return t("needs_stories");
    if (type === "follower_presale_signup" && !accountHasCapabilities(account, ["followerPresale"]))
      return t("needs_follower_check");
    return undefined;
  };
}

export function TriggerStep({ brandId, accounts }: StepProps) {
  const { t } = useTranslation("socialWorkflows", { keyPrefix: "builder" });
  const { values, patch } = useForm<WorkflowFormValues>();
  // Used for validation as well as for disabling options, because a choice can become impossible
  // after it was made. Someone who picks story_reply and then switches to an account without
  // stories keeps that value, now disabled, and the check reports why it can't stand.
  const inabilityOf = useInability(accounts);
  const { triggerType, accountId } = values;
  // The account check looks the id up in the list instead of testing for null, so an id whose
  // account is no longer offered fails too. Words are required except for story_reply, which
  // describeTrigger can also put into a sentence without them. The post picker appears only for
  // comment_keyword with the "selected" scope, and takes at most MOST_POSTS.
  return (
    <>
      <FieldRow>
        <Field<number | null>
          name="accountId"
          label={t("account")}
          required
          check={(id) => !accounts.some((account) => account.id === id) && t("errors.accountRequired")}
          // Posts are an account's own.
          onChange={() => patch({ mediaExternalIds: [] })}
        >
          {({ value, set }) => (
            <SocialAccountSelector accounts={accounts} value={value} onChange={set} ariaLabel={t("account")} />
          )}
        </Field>
        <TextField name="name" label={t("name")} hint={t("nameHint")} required maxLength={120} />
      </FieldRow>
      <RadioField<TriggerType>
        name="triggerType"
        label={t("triggerType")}
        check={(type) => inabilityOf(type)}
        options={TRIGGER_TYPES.map((value) => ({
          value,
          label: t(`triggerTypes.${value}`),
          description: inabilityOf(value),
          disabled: !!inabilityOf(value),
        }))}
      />
      {usesWords(triggerType) && (
        <>
          <TagsField
            name="triggerWords"
            label={t("words")}
            hint={t("wordsHint")}
            split={splitNames}
            required={triggerType !== "story_reply"}
          />
          <RadioField<WorkflowFormValues["matchMode"]>
            name="matchMode"
            label={t("match")}
            options={[
              { value: "contains", label: t("matchContains") },
              { value: "exact", label: t("matchExact") },
            ]}
          />
        </>
      )}
      {triggerType === "comment_keyword" && (
        <>
          <RadioField<WorkflowFormValues["mediaScope"]>
            name="mediaScope"
            label={t("posts")}
            options={[
              { value: "all", label: t("postsAll") },
              { value: "event", label: t("postsEvent") },
              { value: "selected", label: t("postsSelected") },
            ]}
          />
          {values.mediaScope === "selected" && (
            <Field<string[]> name="mediaExternalIds">
              {({ id, value, set }) => (
                <PostMultiSelect
                  id={id}
                  ariaLabel={t("postsSelected")}
                  brandId={brandId}
                  accountId={accountId}
                  value={value}
                  onChange={set}
                  maxSelected={MOST_POSTS}
                />
              )}
            </Field>
          )}
        </>
      )}
    </>
  );
}

/**
 * Adds to the shared step props what only this step needs to know about a reply that has already
 * run.
 */
interface ActionStepProps extends StepProps {
  /** The event for which the auto-reply has answered fans already. */
  settledEventId?: string;
}

export function ActionStep({ brandId, accounts, settledEventId }: ActionStepProps) {
  const { t } = useTranslation("socialWorkflows", { keyPrefix: "builder" });
  const { values, patch } = useForm<WorkflowFormValues>();
  const inabilityOf = useInability(accounts);
  const { actionType, eventId } = values;
  // Locks the event picker, and explains why, while the form still holds the event that fans have
  // been answered about. Without a settledEventId a chosen event never matches, so the picker
  // stays open.
  const isEventSettled = eventId === settledEventId;
  // The action decides which fields follow. Where it needs an event, the picker is both required
  // and impossible to clear. Ticket types are offered only once an event is chosen and are emptied
  // when it changes, since the ids picked belong to the earlier event.
  return (
    <>
      <RadioField<ActionType>
        name="actionType"
        label={t("actionType")}
        check={(type) => inabilityOf(type)}
        options={ACTION_TYPES.map((value) => ({
          value,
          label: t(`actionTypes.${value}`),
          description: inabilityOf(value),
          disabled: !!inabilityOf(value),
        }))}
      />
      <EventField
        name="eventId"
        label={t("event")}
        brandId={brandId}
        required={needsEvent(actionType)}
        isClearable={!needsEvent(actionType)}
        disabled={isEventSettled}
        hint={isEventSettled && t("eventSettled")}
        onChange={() => patch({ ticketTypeIds: [] })}
      />
      {hasTicketTypes(actionType) && eventId && (
        <TicketsField name="ticketTypeIds" label={t("ticketTypes")} hint={t("ticketTypesHint")} eventId={eventId} />
      )}
      {actionType === "send_ticket_link" && <ToggleField name="requireFollow" label={t("requireFollow")} />}
      {actionType === "story_mention_thanks" && (
        <ToggleField name="askRepostPermission" label={t("askRepostPermission")} />
      )}
      <Messages brandId={brandId} />
      {actionType === "send_invitation_dm" && <ToggleField name="createShortLink" label={t("createShortLink")} />}
      {hasPublicReplies(values) && (
        <TextAreaField name="publicReplies" label={t("publicReplies")} hint={t("publicRepliesHint")} />
      )}
    </>
  );
}

/**
 * Sent to the assistant as it stands and not shown to the user. The words in braces must survive
 * because fillMessageVariables looks for the exact text: a {link} rewritten as {url} would no
 * longer be filled in.
 */
const DRAFT_INSTRUCTION =
  "Make this direct message to a fan clearer and friendlier. Keep its facts and every word in braces, such as {link}.";

/** What fans hear who ask for tickets when there are none to sell. */
const OTHER_TIMES: readonly MessageName[] = [
  "notOnSaleMessage",
  "presaleOffer",
  "soldOutMessage",
  "waitingListMessage",
  "closedMessage",
];

/**
 * Shows a field for each message that messagesOf names for the current values. Those in
 * OTHER_TIMES go into a panel that can be folded away, and the rest stand directly in the step.
 */
function Messages({ brandId }: { brandId: string }) {
  const { t } = useTranslation("socialWorkflows", { keyPrefix: "builder" });
  const { values } = useForm<WorkflowFormValues>();
  const { actionType, triggerType, accountId, eventId } = values;
  const improve = useContentAssistant(brandId, "improve", { failure: t("message.draftFailed") });
  // Names the field whose draft was started last, so at most one field shows that it is drafting.
  const [drafted, setDrafted] = useState<MessageName>();

  // Sends a message's text to the assistant and passes the improved version to write, which the
  // field supplies. It resolves even when the draft fails, which is why the caller can ignore the
  // promise.
  async function draft(name: MessageName, text: string, write: (text: string) => void) {
    setDrafted(name);
    // An empty event id becomes 0 and then undefined, and a missing account goes from null to
    // undefined, so neither is sent as if it were a real id.
    const about = { eventId: Number(eventId) || undefined, accountId: accountId ?? undefined };
    // One that a later draft has stopped says nothing; the others have told why themselves.
    const job = await improve({ text, instruction: DRAFT_INSTRUCTION, ...about }).catch(() => null);
    // After a failed or stopped draft job is null, and what the user wrote stays untouched.
    if (job) write(job.result.improved);
    // Clears the mark only if it is still this field's. If soldOutMessage is started while
    // messageTemplate is being drafted, the end of the first finds the other name and leaves it,
    // so the second field keeps showing its progress.
    setDrafted((latest) => (latest === name ? undefined : latest));
  }

  // Works out what one message field needs from its name and the current choices. The main message
  // gets its label, hint and example by action; the others get theirs by their own name.
  const field = (name: MessageName) => {
    const isMain = name === "messageTemplate";
    // The main message is always required. A presale signup makes its further messages required as
    // well.
    const isRequired = isMain || actionType === "follower_presale_signup";
    // Only these messages offer the link variable: the main one, unless it is a thank-you for a
    // story mention, and the waiting list message.
    const hasLink = (isMain && actionType !== "story_mention_thanks") || name === "waitingListMessage";
    // Offers only variables that the current choices can fill: the event's name and date need an
    // event, and the keyword needs a trigger with words. A story mention thank-you without an
    // event, on a trigger without words, is left with first_name and username. Entries that don't
    // apply are false and are filtered out before the field gets them.
    const variables: (MessageVariable | false)[] = [
      "first_name",
      !!eventId && "event_name",
      !!eventId && "date",
      hasLink && "link",
      "username",
      usesWords(triggerType) && "keyword",
    ];
    // Serves as the placeholder and also as the starting text for a draft when the field is blank,
    // so the assistant always has something to improve.
    const example = t(`message.examples.${isMain ? actionType : name}`);
    // Only two actions have a hint. The cast below lets any action be looked up, and the others
    // come out undefined.
    const hint = { send_invitation_dm: t("message.hint"), send_ticket_link: t("message.ticketHint") };
    return (
      <MessageTemplateField
        key={name}
        name={name}
        label={isMain ? t("message.label") : t(name)}
        hint={isMain && (hint as Partial<Record<ActionType, string>>)[actionType]}
        required={isRequired}
        placeholder={example}
        variables={variables.filter((each) => each !== false)}
        onDraft={(write) => void draft(name, values[name].trim() || example, write)}
        isDrafting={drafted === name}
      />
    );
  };
  const names = messagesOf(values);
  // Both groups are filtered from the same list, so each keeps the order that messagesOf gives.
  const forOtherTimes = names.filter((name) => OTHER_TIMES.includes(name));
  // The panel starts open if any message inside it already has text, so that saved wording isn't
  // hidden when a reply is edited.
  return (
    <>
      {names.filter((name) => !OTHER_TIMES.includes(name)).map(field)}
      {forOtherTimes.length > 0 && (
        <DisclosurePanel title={t("otherTimes")} defaultOpen={forOtherTimes.some((name) => values[name])}>
          <div className="tw:flex tw:flex-col tw:gap-4">{forOtherTimes.map(field)}</div>
        </DisclosurePanel>
      )}
    </>
  );
}

/**
 * Needs no props or form values, since each field finds its value by name. The daily limit is a
 * text field: describeOptions reads 0, an empty text or something that isn't a number as no limit.
 */
export function OptionsStep() {
  const { t } = useTranslation("socialWorkflows", { keyPrefix: "builder" });
  return (
    <>
      <ToggleField name="oncePerPerson" label={t("oncePerPerson")} />
      <ToggleField name="endsWithEvent" label={t("endsWithEvent")} />
      <FieldRow>
        <DateField name="startsAt" label={t("startsAt")} withTime />
        <DateField name="endsAt" label={t("endsAt")} withTime isEnd />
      </FieldRow>
      <FigureTextField name="dailyCap" label={t("dailyCap")} hint={t("dailyCapHint")} className="tw:sm:w-1/2" />
    </>
  );
}

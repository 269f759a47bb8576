/*
 * Edits an automation, or sets up a new one from a recipe, in a dialog with three parts: where it
 * applies, when it goes out, and what is sent to whom. The parts share their state through the
 * form around them, which they read and patch with useForm. Values that depend on each other are
 * patched together, so a change of scope or event also drops an audience whose choices belong to
 * one event. The dialog's validation covers the design and the audience, and submitting hands the
 * values to the save hook.
 */
import { useTranslation } from "react-i18next";
import { seriesSource } from "@/events/SeriesField";
import { parse } from "@/kernel/api/record";
import { FormDialog } from "@/kernel/form/FormDialog";
import { EventPicker } from "@/kernel/pickers/EventPicker";
import { SearchSelect, type SearchOption } from "@/kernel/pickers/SearchSelect";
import { Button } from "@/kit/actions/Button";
import { Field, FieldRow } from "@/kit/form/Field";
import { NumberField, RadioField, SelectField } from "@/kit/form/fields";
import { useForm } from "@/kit/form/useForm";
import { isValidEmail } from "@/kit/values/email-address";
import { sentences } from "@/kit/values/sentences";
import { audienceOf, missingChoiceOf } from "../audience-rules";
import { useKeptAudience } from "../audience/useKeptAudience";
import { AudienceEditor } from "../audience/AudienceEditor";
import { SmsBodyField } from "../hub/content-fields";
import { collectDesignIssues } from "../design-issues";
import { EmailEditor } from "../hub/EmailEditor";
import { MessagingAutomation } from "../hub/messaging-records";
import type { AutomationRecipe, CampaignAudience, Channel } from "../hub/messaging-records";
import { automationFormValues, displayNameOf, momentOf, SELL_THROUGH, UNITS } from "./automation-rules";
import type { AutomationValues } from "./automation-rules";
import { useDeleteAutomation, useSaveAutomation } from "./automation-service";

interface Props {
  brandId: string;
  recipe: AutomationRecipe;
  /**
   * Absent while a new one is set up: there is then no draft place and no delete button, and the
   * submit label speaks of switching on instead of saving.
   */
  automation?: MessagingAutomation;
  forEvent: { id: string; name: string } | null;
  onClose: () => void;
}

/**
 * Each inner list names fields that only make sense as a whole. An eventId beside the eventName or
 * ticket types of another event would contradict itself, and an amount of 2 means a different time
 * with another unit.
 */
const ONE_CHOICE: (keyof AutomationValues)[][] = [
  ["scope", "eventId", "eventName", "seriesId", "seriesName", "audience"],
  ["amount", "unit", "direction"],
  ["designDocument"],
];
const PART = "tw:flex tw:flex-col tw:gap-4 tw:border-t tw:border-line tw:pt-4";

export function AutomationEditor({ brandId, recipe, automation, forEvent, onClose }: Props) {
  const { t } = useTranslation("messaging");
  const name = displayNameOf(t, recipe, automation);
  const save = useSaveAutomation(brandId, recipe, automation);
  const remove = useDeleteAutomation(brandId, name, onClose);
  // Serves both the first values and a copy that the dialog hands back, which is parsed as an
  // automation first, so both get the same shape. The name is put last and wins over one from
  // automationFormValues.
  const valuesOf = (saved?: MessagingAutomation) => ({ ...automationFormValues(recipe, saved, forEvent), name });
  const initialValues = valuesOf(automation);

  function checkDesign({ channel, designDocument }: AutomationValues) {
    // Only an email that has a design is examined. A design left over from trying email doesn't
    // hold up a text message.
    const issues = channel === "email" && designDocument ? collectDesignIssues(designDocument, "content") : [];
    // Asked before the general check because an empty design has its own text. Issues below the
    // level "error" don't stop the form.
    if (issues.some(({ code }) => code === "empty_design")) return { designDocument: t("builder.empty") };
    if (issues.some(({ level }) => level === "error")) return { designDocument: t("builder.hasErrors") };
    return undefined;
  }

  /** It goes out unseen, and in place of a wider version: never to nobody. */
  function checkAudience(audience: CampaignAudience) {
    // The checks run from the type to its missing choice to the addresses, and the first that
    // fails returns, so one problem is shown at a time.
    if (!audience.type) return { type: t("editor.audience.placeholder") };
    // The empty list as a fallback leaves both names undefined when nothing is missing. For
    // event_ticket_types without ids, field is "ticketTypeIds" and text is
    // "ticketTypesPlaceholder", so the error lands on the field that has to be filled.
    const [field, text] = missingChoiceOf(audience) ?? [];
    if (field) return { [field]: t(`editor.audience.${text}`) };
    // An empty list would pass every(), but it was already caught above as a missing choice.
    const hasFaultyAddress = audience.type === "event_specific_emails" && !audience.emails.every(isValidEmail);
    return { emails: hasFaultyAddress && t("sms.emailInvalid") };
  }

  return (
    <>
      <FormDialog
        title={name}
        size="lg"
        draftPlace={automation && `automation/${automation.id}`}
        initialValues={initialValues}
        valuesOf={(copy) => valuesOf(parse(MessagingAutomation, copy))}
        undivided={ONE_CHOICE}
        validate={(values) => ({ ...checkDesign(values), audience: checkAudience(values.audience) })}
        submitLabel={t(automation ? "automations.save" : "automations.switchOn")}
        actions={
          automation && (
            <Button variant="secondary" isLoading={remove.isPending} onClick={() => remove.start(automation)}>
              {t("automations.delete")}
            </Button>
          )
        }
        onSubmit={(values, { saved }) => save({ values, saved })}
        onClose={onClose}
      >
        <ScopeFields brandId={brandId} />
        <TimingFields anchor={recipe.anchor} />
        <MessageFields brandId={brandId} recipe={recipe} savedBody={initialValues.body} />
      </FormDialog>
      {save.dialog}
      {remove.dialog}
    </>
  );
}

function ScopeFields({ brandId }: { brandId: string }) {
  const { t } = useTranslation("messaging", { keyPrefix: "automations" });
  const { values, patch } = useForm<AutomationValues>();
  // Ticket types and add-ons belong to one event.
  const isOfOneEvent = ["event_ticket_types", "event_addon_holders"].includes(values.audience.type);
  // Spread into the patches below, and only when the scope or event really changes, so picking the
  // same event again keeps the choices. A group such as event_checked_in stays, as it holds no ids
  // of a particular event; event_ticket_types with types of the former event is reset.
  const withoutChoices = isOfOneEvent ? { audience: audienceOf("") } : {};
  return (
    <>
      <FieldRow>
        <SelectField
          name="scope"
          label={t("editor.scope")}
          options={[
            { value: "all", label: t("editor.scopeAll") },
            { value: "series", label: t("editor.scopeSeries") },
            { value: "event", label: t("editor.scopeEvent") },
          ]}
          onChange={(scope) => patch({ scope, ...(scope !== values.scope && withoutChoices) })}
        />
        {values.scope === "event" && (
          <Field<string> name="eventId" label={t("editor.event")} required={t("chooseEvent")}>
            {({ id, value, leave }) => (
              <EventPicker
                {...{ id, value, brandId }}
                onBlur={leave}
                onChange={(eventId: string, option?: SearchOption) =>
                  patch({ eventId, eventName: option?.label ?? "", ...(eventId !== value && withoutChoices) })
                }
              />
            )}
          </Field>
        )}
        {values.scope === "series" && (
          <Field<string> name="seriesId" label={t("seriesLabel")} required={t("chooseSeries")}>
            {({ id, value, leave }) => (
              <SearchSelect
                {...{ id, value }}
                source={seriesSource(brandId)}
                placeholder={t("seriesPlaceholder")}
                noOptionsMessage={t("seriesNoResults")}
                onBlur={leave}
                onChange={(seriesId, option) => patch({ seriesId, seriesName: option?.label ?? "" })}
              />
            )}
          </Field>
        )}
      </FieldRow>
      {values.scope !== "event" && <p className="tw:-mt-2 tw:text-sm tw:text-ink-soft">{t("editor.scopeHint")}</p>}
    </>
  );
}

function TimingFields({ anchor }: { anchor: string }) {
  const { t } = useTranslation("messaging");
  const { scope } = useForm<AutomationValues>().values;
  // Such a recipe depends on a threshold from 1 to 100 and not on a point in time, so amount, unit
  // and direction aren't asked for.
  if (anchor === SELL_THROUGH)
    return (
      <NumberField
        name="threshold"
        label={t("automations.editor.threshold")}
        hint={t("automations.soldAlready")}
        min={1}
        max={100}
        required
      />
    );
  // Goes into the labels for "before" and "after", so that they name the moment the amount is
  // counted from. The hints under the fields are for all events or a series; with a single event
  // the paragraph stays empty and its class hides it.
  const moment = momentOf(t, anchor);
  return (
    <>
      <FieldRow className="tw:grid-cols-2 tw:max-sm:*:last:col-span-2 tw:sm:grid-cols-[1fr_1fr_2fr]">
        <NumberField name="amount" label={t("automations.editor.amount")} max={999} required />
        <SelectField
          name="unit"
          label={t("automations.editor.unit")}
          options={UNITS.toReversed().map((value) => ({ value, label: t(`automations.editor.units.${value}`) }))}
        />
        <SelectField
          name="direction"
          label={t("automations.editor.direction")}
          options={["before", "after"].map((value) => ({ value, label: t(`automations.editor.${value}`, { moment }) }))}
        />
      </FieldRow>
      <p className="tw:-mt-2 tw:text-sm tw:text-ink-soft tw:empty:hidden">
        {scope !== "event" &&
          sentences(anchor === "start" && t("automations.editor.onceHint"), t("automations.editor.missedHint"))}
      </p>
    </>
  );
}

interface MessageFieldsProps extends Pick<Props, "brandId" | "recipe"> {
  /**
   * The body from the dialog's initial values, not the one being edited in the form.
   */
  savedBody: string;
}

function MessageFields({ brandId, recipe: { channels, purpose }, savedBody }: MessageFieldsProps) {
  const { t } = useTranslation("messaging");
  const { values, patch } = useForm<AutomationValues>();
  const { channel } = values;
  // Switching the scope away from one event leaves values.eventId in the form, so it counts only
  // while the scope is "event". Without an id, the audience below is treated as one per event,
  // also while the event is still to be chosen.
  const eventId = values.scope === "event" ? values.eventId : "";
  // The remembered group lives in a ref of this component, so it is forgotten once the dialog is
  // closed.
  const keptAudience = useKeptAudience(eventId);
  function changeChannel(next: Channel) {
    // Uses the new channel, as values still holds the old one here, and patches both fields at
    // once so that they never disagree. For a marketing recipe, going from email to sms takes
    // brand_fans_not_attending out of the form and remembers it; going back to email restores it.
    patch({ channel: next, audience: keptAudience({ channel: next, purpose }, values.audience) });
  }
  return (
    <>
      <div className={PART}>
        {channels.length > 1 && (
          <RadioField
            name="channel"
            label={t("automations.editor.channel")}
            options={channels.map((value) => ({ value, label: t(`channel.${value}`) }))}
            onChange={changeChannel}
          />
        )}
        <AudienceEditor {...{ brandId, eventId, channel, purpose }} isPerEvent={!eventId} />
      </div>
      <div className={PART}>
        {channel === "sms" ? (
          <SmsBodyField hasEvent />
        ) : (
          <EmailEditor hasEvent {...{ brandId, eventId, purpose, savedBody }} />
        )}
      </div>
    </>
  );
}

/*
 * Edits the audience of a message inside a surrounding form and tells how many people it reaches.
 * The groups on offer follow from channel, purpose and event by the shared audience rules, and the
 * chosen group decides which further field appears. The form owns the audience; each change of it
 * passes through a debounce and a polled request before it comes back as a line of text. A group
 * that no longer fits stays selected, with an explanation in place of the count.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { number, optional, readAnswer, record } from "@/kernel/api/record";
import { usePolledQuery } from "@/kernel/cache/usePolledQuery";
import { useFormat } from "@/kernel/format/useFormat";
import { useDebouncedValue } from "@/kit/browser/useDebouncedValue";
import { Field } from "@/kit/form/Field";
import { MultiSelectField, SelectField } from "@/kit/form/fields";
import { useForm } from "@/kit/form/useForm";
import { Textarea } from "@/kit/inputs/Textarea";
import { addOnOptionsOf } from "@/tickets/add-on";
import { addOnsQuery } from "@/tickets/inventory-queries";
import { TicketsField } from "@/tickets/TicketPicker";
import { audienceTypesFor, mayGoTo, MAX_AUDIENCE_EMAILS, readAddresses, reasonForNobody } from "../audience-rules";
import { messagingKeys, messagingPath, toMessagingBody } from "../hub/messaging-api";
import type { CampaignAudience, Channel, Purpose } from "../hub/messaging-records";

/**
 * A count of null means that the server isn't done, and keeps the polling going.
 */
const Estimate = record({ count: optional(number) });

interface AudienceEditorProps {
  brandId: string;
  eventId: string;
  channel: Channel;
  purpose: Purpose;
  /** The message goes out for each of several events, so nobody can be counted yet. */
  isPerEvent?: boolean;
}

/** Asks again while the server is still counting. */
function useAudienceEstimate(brandId: string, input: object & { audience: CampaignAudience }, isEnabled: boolean) {
  // Compared as text, because the input is a new object on each render and would never be
  // identical to the settled one.
  const now = JSON.stringify(toMessagingBody(input));
  const settled = useDebouncedValue(now, 300);
  const estimate = usePolledQuery(
    {
      queryKey: messagingKeys.audienceEstimate(brandId, settled),
      // Sends the settled text, the same one that stands in the query key, so an answer is cached
      // under exactly the input it was counted for.
      queryFn: async ({ signal }) =>
        readAnswer(
          Estimate,
          await apiClient.post(messagingPath(brandId, "audience-estimate"), JSON.parse(settled), { signal }),
        ),
      enabled: isEnabled && settled === now,
      staleTime: 60_000,
      retry: false,
    },
    { isBusy: ({ count }) => count === null, limit: 20_000 },
  );
  // Until the debounce has caught up, the data at hand may belong to the previous input, so no
  // count is given rather than a wrong one.
  return {
    count: settled === now ? estimate.data?.count : undefined,
    isUnknown: estimate.isError || estimate.hasTimedOut,
  };
}

function AddOnsField({ eventId }: { eventId: string }) {
  const { t } = useTranslation("messaging", { keyPrefix: "editor.audience" });
  const addOns = useQuery(addOnsQuery(eventId));
  return (
    <MultiSelectField
      name="audience.addOnIds"
      label={t("addOns")}
      placeholder={t("addOnsPlaceholder")}
      options={addOnOptionsOf(addOns.data)}
    />
  );
}

function AddressesField() {
  const { t } = useTranslation("messaging", { keyPrefix: "editor.audience" });
  // What was typed is kept beside the form's list, since reading it lower-cases and drops
  // duplicates and the text can't be rebuilt from the result. The textarea shows it as long as it
  // still yields the form's value; otherwise, as with saved addresses on opening, it shows the
  // list, one address per line.
  const [typed, setTyped] = useState("");
  const max = MAX_AUDIENCE_EMAILS;
  return (
    <Field<string[]>
      name="audience.emails"
      label={t("emails")}
      hint={t("emailsHint", { max })}
      check={(emails) => emails.length > max && t("emailsTooMany", { max })}
    >
      {({ id: fieldId, value, set, leave }) => (
        <Textarea
          id={fieldId}
          rows={4}
          placeholder={t("emailsPlaceholder")}
          value={String(readAddresses(typed)) === String(value) ? typed : value.join("\n")}
          onChange={({ target }) => {
            setTyped(target.value);
            set(readAddresses(target.value));
          }}
          onBlur={leave}
        />
      )}
    </Field>
  );
}

/** The `audience` of the form around it, with how many people that is. */
export function AudienceEditor(props: AudienceEditorProps) {
  const { brandId, eventId, channel, purpose, isPerEvent } = props;
  const { t } = useTranslation("messaging");
  const format = useFormat();
  const { audience } = useForm<{ audience: CampaignAudience }>().values;
  // For a message per event the event groups are offered without an eventId, except ticket types
  // and add-on holders, whose ids can only be picked from one known event.
  const types = audienceTypesFor({ channel, purpose, hasEvent: !!eventId || !!isPerEvent }).filter(
    (type) => eventId || !["event_ticket_types", "event_addon_holders"].includes(type),
  );
  // Gates the request and the count. A chosen type that isn't available is still added to the
  // options below, so that the select can show it.
  const isAvailable = types.includes(audience.type);
  const input = { channel, purpose, eventId, audience };
  const { count, isUnknown } = useAudienceEstimate(brandId, input, isAvailable && !isPerEvent);

  function estimateText() {
    if (isPerEvent) return t("editor.audience.countedPerEvent");
    // Zero is handled before other numbers because it needs a reason: with event_ticket_types and
    // no ticket type picked, the text asks for ticket types; with a complete choice it says that
    // the group is empty or, for marketing to a group other than a team, that nobody can get it.
    if (count === 0) return t(`editor.audience.${reasonForNobody(audience, purpose)}`);
    if (typeof count === "number") return t("editor.audience.estimate", { count, formatted: format.number(count) });
    // Without a number it is still being counted, unless the request failed or the polling ran out
    // of time.
    return t(isUnknown ? "editor.audience.countedAtSend" : "editor.audience.counting");
  }
  return (
    <>
      <SelectField
        name="audience.type"
        label={t("editor.audience.label")}
        placeholder={t("editor.audience.placeholder")}
        hint={channel === "sms" ? t(`editor.audience.${purpose}SmsHint`) : undefined}
        options={[...types, ...(isAvailable || !audience.type ? [] : [audience.type])].map((value) => ({
          value,
          label: t(`audiences.${value}`, { defaultValue: value }),
        }))}
      />
      {eventId && audience.type === "event_ticket_types" && (
        <TicketsField
          name="audience.ticketTypeIds"
          eventId={eventId}
          label={t("editor.audience.ticketTypes")}
          withTables
        />
      )}
      {eventId && audience.type === "event_addon_holders" && <AddOnsField eventId={eventId} />}
      {audience.type === "event_specific_emails" && <AddressesField />}
      {isAvailable && <output className="tw:font-medium">{estimateText()}</output>}
      {audience.type &&
        !isAvailable &&
        (!eventId && mayGoTo({ channel, purpose }, audience) ? (
          <p className="tw:text-sm">{t(channel === "sms" ? "editor.event.required" : "editor.event.requiredEmail")}</p>
        ) : (
          <p className="tw:text-sm tw:text-danger">{t("editor.audience.notAvailable")}</p>
        ))}
    </>
  );
}

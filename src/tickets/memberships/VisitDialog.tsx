/*
 * Records a visit of a member, or updates one, by ticking tickets and counting the items handed
 * out. `leftFor` sets what may be chosen, `valuesOf` turns a visit into form values and `toBody`
 * turns those into what the API is sent. A new visit is posted as it stands. An update first
 * fetches the visit again and lays the user's own changes over it, so that two people can work on
 * the same visit. Either way the members are named for refreshing, as their visits decide what is
 * left.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { hasPassed } from "@/kernel/events/event-time";
import { changesOf, layOver } from "@/kernel/form/form-values";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { FieldRow } from "@/kit/form/Field";
import { CheckboxGroupField, NumberField } from "@/kit/form/fields";
import { FieldGroup } from "../form/fields";
import { Callout } from "@/kit/status/Callout";
import { PersonCell } from "@/kit/table/PersonCell";
import { fullNameOf } from "../recipients/recipients";
import { leftFor } from "./membership-rules";
import { fetchVisit, membersPath, type Member, type Visit } from "./memberships";

interface VisitDialogProps {
  eventId: string;
  /**
   * May be replaced by a fresher one while the dialog is open, which changes the tickets offered
   * and the counts left.
   */
  member: Member;
  /** Without it, a new one is recorded. */
  visit?: Visit;
  onClose: () => void;
}

export function VisitDialog({ eventId, member, visit, onClose }: VisitDialogProps) {
  const { t } = useTranslation("events", { keyPrefix: "membership" });
  const format = useFormat();
  // The visit being updated is left out of the count, so that it may keep what it holds. With 3 of
  // an item, 2 of them in this visit and none elsewhere, 3 are left and not 1.
  const { tickets, items } = leftFor(member, visit);
  /** With those ticked here that a colleague has checked in meanwhile, so that they can be unticked. */
  const offered = (ticked: string[]) =>
    member.tickets.filter((ticket) => tickets.includes(ticket) || ticked.includes(ticket.id));
  // Each item of the member gets a key, with null for one that wasn't collected, so that every
  // number field has a value to start from.
  const valuesOf = (from?: Visit) => ({
    ticketIds: from?.ticketIds ?? [],
    counts: Object.fromEntries(items.map(({ id }) => [id, from?.collected[id] ?? null])),
  });
  // Leaves out counts that are null or 0: { 1: 1, 2: null } becomes { 1: 1 }. Clearing a field
  // thus takes the item out of `collected`.
  const toBody = ({ ticketIds, counts }: ReturnType<typeof valuesOf>) => ({
    ticketIds,
    collected: Object.fromEntries(Object.entries(counts).filter(([, count]) => count)),
  });
  const save = useWrite({
    async write({ values, saved }: Record<"values" | "saved", ReturnType<typeof valuesOf>>, attempt) {
      const path = `${membersPath(eventId)}/${member.id}/visits`;
      if (!visit) return apiClient.post(path, toBody(values), attempt);
      // The items go together, so the changes go onto what the visit holds at this moment.
      const now = valuesOf(await fetchVisit(eventId, member, visit));
      // `saved` is what the form started from. If the user raised item 2 to 3 and the visit now
      // holds { 1: 1, 2: 2, 3: 1 }, the patch carries { 1: 1, 2: 3, 3: 1 }. Both sides go through
      // `toBody`, so an empty field and an absent item compare as equal.
      const changes = changesOf(toBody(now), toBody(layOver(now, saved, values)));
      // Without a difference no patch is sent and the write still ends normally.
      return Object.keys(changes).length ? apiClient.patch(`${path}/${visit.id}`, changes, attempt) : undefined;
    },
    refreshes: { path: membersPath(eventId) },
    success: t(visit ? "visitUpdated" : "visitCreatedSuccess"),
  });

  return (
    <FormDialog
      title={t(visit ? "updateVisit" : "recordVisit")}
      draftName={false}
      initialValues={valuesOf(visit)}
      onSubmit={(values, { saved }) => save({ values, saved })}
      onClose={onClose}
    >
      {({ values }) => (
        <>
          <PersonCell variant="condensed" name={fullNameOf(member)} email={member.email} />
          {!visit && hasPassed(member.expiresAt, undefined) && (
            <Callout iconName="warning">{t("expiredOn", { date: format.day(member.expiresAt) })}</Callout>
          )}
          {offered(values.ticketIds).length ? (
            <CheckboxGroupField
              name="ticketIds"
              label={t("selectTicket")}
              hint={t("checkedOutOf", { checked: values.ticketIds.length, total: offered(values.ticketIds).length })}
              options={offered(values.ticketIds).map(({ id, name }) => ({ value: id, label: name }))}
            />
          ) : (
            <p className="tw:text-ink-soft">{t("noTicketsAvailable")}</p>
          )}
          <FieldGroup title={t("recordCollectedItems")}>
            {items.length ? (
              <FieldRow>
                {items.map(({ id, name, left }) => (
                  <NumberField
                    key={id}
                    name={`counts.${id}`}
                    label={name}
                    hint={t("itemsLeft", { count: left })}
                    placeholder="0"
                    max={left}
                    disabled={!left}
                  />
                ))}
              </FieldRow>
            ) : (
              <p className="tw:text-ink-soft">{t("noAdditionalItemsAvailable")}</p>
            )}
          </FieldGroup>
        </>
      )}
    </FormDialog>
  );
}

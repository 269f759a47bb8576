import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { changesOf } from "@/kernel/form/form-values";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { FieldRow } from "@/kit/form/Field";
import { CheckboxGroupField, NumberField } from "@/kit/form/fields";
import { FieldGroup } from "../form/fields";
import { PersonCell } from "@/kit/table/PersonCell";
import { fullNameOf } from "../recipients/recipients";
import { leftFor } from "./membership-rules";
import { membersPath, type Member, type Visit } from "./memberships";

interface VisitDialogProps {
  eventId: string;
  member: Member;
  /** Without it, a new one is recorded. */
  visit?: Visit;
  onClose: () => void;
}

export function VisitDialog({ eventId, member, visit, onClose }: VisitDialogProps) {
  const { t } = useTranslation("events", { keyPrefix: "membership" });
  const { tickets, items } = leftFor(member, visit);
  const initialValues = {
    ticketIds: visit?.ticketIds ?? [],
    counts: items.map(({ id }) => visit?.collected[id] ?? null),
  };
  const toBody = ({ ticketIds, counts }: typeof initialValues) => ({
    ticketIds,
    collected: Object.fromEntries(items.flatMap(({ id }, place) => (counts[place] ? [[id, counts[place]]] : []))),
  });
  const save = useWrite({
    async write({ values, saved }: Record<"values" | "saved", typeof initialValues>, attempt) {
      const path = `${membersPath(eventId)}/${member.id}/visits`;
      if (!visit) return apiClient.post(path, toBody(values), attempt);
      const changes = changesOf(toBody(saved), toBody(values));
      return Object.keys(changes).length ? apiClient.patch(`${path}/${visit.id}`, changes, attempt) : undefined;
    },
    refreshes: { path: membersPath(eventId) },
    success: t(visit ? "visitUpdated" : "visitCreatedSuccess"),
  });

  return (
    <FormDialog
      title={t(visit ? "updateVisit" : "recordVisit")}
      draftName={false}
      initialValues={initialValues}
      onSubmit={(values, { saved }) => save({ values, saved })}
      onClose={onClose}
    >
      {({ values }) => (
        <>
          <PersonCell variant="condensed" name={fullNameOf(member)} email={member.email} />
          {tickets.length ? (
            <CheckboxGroupField
              name="ticketIds"
              label={t("selectTicket")}
              hint={t("checkedOutOf", { checked: values.ticketIds.length, total: tickets.length })}
              options={tickets.map(({ id, name }) => ({ value: id, label: name }))}
            />
          ) : (
            <p className="tw:text-ink-soft">{t("noTicketsAvailable")}</p>
          )}
          <FieldGroup title={t("recordCollectedItems")}>
            {items.length ? (
              <FieldRow>
                {items.map(({ id, name, left }, place) => (
                  <NumberField
                    key={id}
                    name={`counts.${place}`}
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

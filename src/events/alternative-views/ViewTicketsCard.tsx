/*
 * Edits three lists of ids in the form: the ticket types a view sells, those of them that also
 * show on the event's main page, and the add-ons. Queries for the open event supply the options,
 * while the choices live in the form's values. Chosen types that no longer exist stay among the
 * options, so that they can be seen and taken out.
 */
import { useTranslation } from "react-i18next";
import { FormControl } from "@/kit/form/FormControl";
import { LoadState } from "@/kit/status/LoadState";
import { Select } from "@/kit/select/Select";
import { Toggle } from "@/kit/inputs/Toggle";
import { addOnOptionsOf } from "@/tickets/add-on";
import { useEventAddonsQuery, useEventTicketsQuery } from "@/tickets/inventory-queries";
import { ticketLabel } from "@/tickets/slot-groups";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFormat } from "@/kernel/format/useFormat";
import { labelled } from "@/kit/values/labelled";
import { useEventFields } from "../form/useEventFields";
import type { AlternativeViewFormValues } from "./alternative-view";
import { useFreedTickets } from "./useFreedTickets";
import { ViewCard } from "./view-cards";

/** The ticket types and add-ons that the view sells. */
export function ViewTicketsCard() {
  const { t } = useTranslation("events");
  const format = useFormat();
  const { id } = useOpenEvent();
  const { values, updateField } = useEventFields<AlternativeViewFormValues>();
  const tickets = useEventTicketsQuery(id);
  // Those on offer leave some types out, such as tables.
  const everyType = useEventTicketsQuery(id, { filter: "all" }).data;
  // Until the full list has loaded, the optional call gives undefined and `removed` stays empty,
  // so no type is called removed too early. With types "1" and "2" loaded and "1" and "9" chosen,
  // only "9" lands here.
  const removed = values.ticketTypes.filter((chosen) => everyType?.every((type) => type.id !== chosen));
  const addOns = addOnOptionsOf(useEventAddonsQuery(id).data);
  const freedTickets = useFreedTickets(id);
  const shownInMain = values.ticketTypesShowInMainEvent;

  // The form holds plain ids while the select works with option objects, so `value` looks up the
  // options and `onChange` maps them back to ids.
  const choice = (name: "ticketTypes" | "addOns", options: { value: string; label: string }[]) => ({
    options,
    value: options.filter(({ value }) => values[name].includes(value)),
    onChange: (chosen: typeof options) =>
      updateField(
        name,
        chosen.map(({ value }) => value),
      ),
  });

  return (
    <ViewCard title={t("alternativeView.ticketTypes")} icon="ticket">
      <LoadState of={tickets}>
        {(types) => {
          // Without an option of its own, a removed type's id would be in the form but invisible
          // in the select.
          const chosen = choice("ticketTypes", [
            ...types.map((type) => ({ value: type.id, label: ticketLabel(type, format) })),
            ...removed.map((value) => ({ value, label: t("promotions.removedType") })),
          ]);
          // Toggles are for types that still exist; a removed one can only be taken out above.
          const stillThere = chosen.value.filter(({ value }) => !removed.includes(value));
          // Deselecting a type leaves its id in `ticketTypesShowInMainEvent`. `toViewPayload`
          // filters it out on saving, and picking the type again before that brings its toggle
          // back as it was.
          return (
            <>
              <FormControl
                hint={freedTickets(values.viewId, values.ticketTypes) || t("alternativeView.ticketTypesHint")}
              >
                <Select
                  isMulti
                  isSearchable
                  ariaLabel={t("alternativeView.ticketTypes")}
                  placeholder={t("alternativeView.searchTicketType")}
                  {...chosen}
                />
              </FormControl>
              {stillThere.map(({ value, label }) => (
                <div key={value} className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2">
                  <span className="tw:min-w-0 tw:font-medium tw:wrap-anywhere">{label}</span>
                  <Toggle
                    onText={t("alternativeView.showInMainEvent")}
                    aria-label={labelled(t("alternativeView.showInMainEvent"), label)}
                    checked={shownInMain.includes(value)}
                    onChange={(_, isOn) =>
                      updateField(
                        "ticketTypesShowInMainEvent",
                        isOn ? [...shownInMain, value] : shownInMain.filter((other) => other !== value),
                      )
                    }
                  />
                </div>
              ))}
            </>
          );
        }}
      </LoadState>
      {addOns.length > 0 && (
        <FormControl label={t("publish.addOns")} htmlFor="view-add-ons">
          <Select id="view-add-ons" isMulti isSearchable {...choice("addOns", addOns)} />
        </FormControl>
      )}
    </ViewCard>
  );
}

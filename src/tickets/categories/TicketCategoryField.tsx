/*
 * Lets a form choose a ticket category by id, from the categories of the given event. The
 * surrounding form holds the value; the select only translates between ids and options.
 */
import { useTranslation } from "react-i18next";
import { Field } from "@/kit/form/Field";
import { Select } from "@/kit/select/Select";
import { useTicketCategories } from "./ticket-categories";

/** The category of the ticket type in the form around it: its id, or "". */
export function TicketCategoryField({ eventId, disabled }: { eventId: string; disabled?: boolean }) {
  const { t } = useTranslation("events", { keyPrefix: "ticketCategories" });
  const { data = [], isLoading } = useTicketCategories(eventId);
  // "None" has to stay first, since `options[0]` is shown when the value matches no category, for
  // instance while they load. That changes only the display, not the form's value. Clearing the
  // select stores "" again.
  const options = [{ value: "", label: t("none") }, ...data.map(({ id, name }) => ({ value: id, label: name }))];
  return (
    <Field<string> name="categoryId" id="ticket-category-field" label={t("field")}>
      {({ id, value, set }) => (
        <Select
          {...{ id, options, isLoading, disabled }}
          isClearable={!!value}
          placeholder={t("placeholder")}
          value={options.find((option) => option.value === value) ?? options[0]}
          onChange={(option) => set(option?.value ?? "")}
        />
      )}
    </Field>
  );
}

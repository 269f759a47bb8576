/*
 * Loads an event's add-ons and offers them as checkboxes whose values live in the surrounding
 * form. Once they have loaded, an empty field is filled with all of them; the check on the field
 * refuses an empty choice.
 */
import { useQuery } from "@tanstack/react-query";
import { useEffect, useEffectEvent } from "react";
import { useTranslation } from "react-i18next";
import { CheckboxGroupField } from "@/kit/form/fields";
import { useField } from "@/kit/form/useForm";
import { LoadState } from "@/kit/status/LoadState";
import { addOnOptionsOf } from "@/tickets/add-on";
import { addOnsQuery } from "@/tickets/inventory-queries";

/** The add-ons whose holders get a message: all of them, until some are unticked. */
export function AddOnHoldersField({ name, eventId }: { name: string; eventId: string }) {
  const { t } = useTranslation("events", { keyPrefix: "emailTicketHolders" });
  const addOns = useQuery(addOnsQuery(eventId));
  const options = addOnOptionsOf(addOns.data);
  // Also while they load, and where there are none.
  const { value, set } = useField<string[]>(name, (ids) => !ids.length && t("chooseAddOn"));
  // An effect event reads the latest value and options without making the effect run again when
  // they change. Someone who unticks the last box therefore doesn't see them all ticked again, and
  // a choice already in the field stays.
  const tickAll = useEffectEvent(() => value.length || set(options.map((option) => option.value)));
  useEffect(() => void (addOns.isSuccess && tickAll()), [addOns.isSuccess]);
  return (
    <LoadState of={addOns}>
      {() => (
        <CheckboxGroupField
          name={name}
          label={t("labelSelectAddOns")}
          hint={!options.length && t("noAddOnsFound")}
          options={options}
          required={t("chooseAddOn")}
        />
      )}
    </LoadState>
  );
}

/*
 * Loads which ticket designs an event and its ticket types use and draws a select for the event,
 * plus one per ticket type when that part is open. The selects take their value from the loaded
 * assignment, not from local state. Every change, whether for the event, for one type or for all
 * types with a design of their own, goes out through the single write `assign`. Whether the part
 * per type is open follows from both the loaded data and a local flag.
 */
import { useQuery } from "@tanstack/react-query";
import { useId, useState } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import type { Event } from "@/kernel/events/event";
import { useWrite } from "@/kernel/form/useWrite";
import { useMayInBrand } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { FormControl } from "@/kit/form/FormControl";
import { SwitchField } from "@/kit/inputs/SwitchField";
import { Select } from "@/kit/select/Select";
import { LoadState } from "@/kit/status/LoadState";
import { labelled } from "@/kit/values/labelled";
import { assignDesigns, designsAddress, eventDesignsQuery, type Assignment } from "./ticket-design-service";

interface Props {
  event: Event;
  onPreview: (designId: string) => void;
}

/** Chooses the design of an event and of its ticket types; each choice is saved at once. Needs "ticketDesigner". */
export function EventDesignPicker({ event, onPreview }: Props) {
  const { t } = useTranslation("ticketDesigner", { keyPrefix: "eventCard" });
  const id = useId();
  const assigned = useQuery(eventDesignsQuery(event.id, event.owner.id));
  const mayDesign = useMayInBrand(event.owner.id, "brand.ticketDesigns");
  // Needed because the data can't tell that the part per type was opened while no type has a
  // design of its own yet.
  const [isOpened, setIsOpened] = useState(false);
  const assign = useWrite({
    write: (change: Assignment) => assignDesigns(event.id, change),
    refreshes: { brandId: event.owner.id },
    success: t("saved"),
    failure: t("saveFailed"),
  });

  // Serves both the event and its types: an empty `typeId` means the event itself. The same value
  // is the React key and the end of the control's id, so each label points at its own select.
  function choice(label: string, designId: string | null, none: string, typeId = "") {
    const designs = assigned.data?.designs ?? [];
    const options = [
      { value: "", label: none },
      ...designs.map((design) => ({ value: design.id, label: design.name })),
    ];
    return (
      <FormControl key={typeId} label={label} htmlFor={id + typeId}>
        <div className="tw:flex tw:gap-2">
          <Select
            id={id + typeId}
            className="tw:min-w-0 tw:grow"
            options={options}
            value={options.find(({ value }) => value === (designId ?? ""))}
            onChange={(option) => {
              // The first option stands for no own design and has the value "", which `||` turns
              // into null, as it does when no option is passed.
              const change = { design_id: option?.value || null };
              // Keeps the part per type open once a type's select was used. Without it, setting
              // the last own design back to none would leave `withOwn` empty and hide the selects
              // under the user's hands. A choice for the event leaves the flag as it was.
              setIsOpened(isOpened || !!typeId);
              assign.start(typeId ? { ticket_types: [{ id: typeId, ...change }] } : change);
            }}
          />
          {typeId && designId && (
            <Button variant="tertiary" aria-label={labelled(t("preview"), label)} onClick={() => onPreview(designId)}>
              {t("preview")}
            </Button>
          )}
        </div>
      </FormControl>
    );
  }

  return (
    <LoadState of={assigned} failedTitle={t("loadFailed")}>
      {({ designId, brandDefault, designs, ticketTypes }) => {
        const withOwn = ticketTypes.filter((type) => type.designId);
        // A type with its own design keeps this part open whatever the flag says, so such a design
        // can't be in force unseen.
        const isPerType = isOpened || withOwn.length > 0;
        // Switching on writes nothing, since the switch is off only while no type has an own
        // design. Switching off sends null for each type that has one: with designs on two of five
        // types, two entries go out. The switch then reads as off only once the loaded data no
        // longer holds those designs.
        function switchPerType(isOn: boolean) {
          setIsOpened(isOn);
          if (withOwn.length) assign.start({ ticket_types: withOwn.map((type) => ({ id: type.id, design_id: null })) });
        }
        return (
          <div className="tw:flex tw:flex-col tw:gap-4">
            {choice(
              t("design"),
              designId,
              brandDefault ? t("brandDefault", { name: brandDefault.name }) : t("standard"),
            )}
            {designs.length > 0 && ticketTypes.length > 0 && (
              <SwitchField
                label={t("perTicketType")}
                data-confirms
                checked={isPerType}
                onChange={(_, isOn) => switchPerType(isOn)}
              />
            )}
            {isPerType && ticketTypes.map((type) => choice(type.name, type.designId, t("sameAsEvent"), type.id))}
            {mayDesign && (
              <Link to={designsAddress(event.owner.id)} className="tw:link tw:self-start tw:text-sm">
                {t("manage")}
              </Link>
            )}
          </div>
        );
      }}
    </LoadState>
  );
}

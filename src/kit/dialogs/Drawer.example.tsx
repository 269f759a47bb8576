/*
 * Shows the kit's dialogs and floating panels together, driven by one modal manager and a few
 * pieces of local state. A button opens its kind through the manager, and each dialog asks
 * `isOpen` with the same string whether to show itself. The drawer's "Remove" opens "Actions"
 * without closing "Drawer" first; dismissing that question closes it by name, while confirming it
 * calls `closeAll`.
 */
import { useState } from "react";
import { ActionModal } from "./ActionModal";
import { AddressAutocompleteInput } from "../inputs/AddressAutocompleteInput";
import { Button } from "../actions/Button";
import { ModalDeactivate } from "../classic/ModalDeactivate";
import { ColorInput } from "../inputs/ColorInput";
import { Drawer } from "./Drawer";
import { FilterConditionBuilder, newFilterCondition } from "../table/FilterConditionBuilder";
import { PopoverPanel } from "../popups/PopoverPanel";
import { PortalTooltip } from "../popups/PortalTooltip";
import { useModalManager } from "../classic/useModalManager";

/**
 * `as const` keeps the strings as literal types, so the manager accepts these four kinds only and
 * a misspelt `open({ kind })` doesn't compile. They also serve as button labels and keys.
 */
const kinds = ["Drawer", "Sheet", "Actions", "Deactivate"] as const;
const places = [
  { name: "Lantern Hall", address: "Wijnhaven 12, Rotterdam" },
  { name: "Lantern Yard", address: "Dock Road 4, Leith" },
];
const items = [{ value: "type", label: "Ticket type", values: [{ value: "vip", label: "VIP" }] }];

export default function DrawerExample() {
  const { open, close, closeAll, isOpen } = useModalManager<{ kind: (typeof kinds)[number] }>();
  // The button that was pressed, or null. Its handler clears a set anchor, so a second press
  // undoes the first; `currentTarget` is the button even where the press lands on something inside
  // it.
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const [color, setColor] = useState("#2b50d6");
  const [place, setPlace] = useState("");
  // Filled with both places whatever is typed, since `onSearch` ignores the text. The type is
  // spelt out because an empty array alone tells nothing of its items.
  const [results, setResults] = useState<typeof places>([]);
  const [conditions, setConditions] = useState([newFilterCondition(), newFilterCondition()]);
  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        {kinds.map((kind) => (
          <Button key={kind} variant="tertiary" onClick={() => open({ kind })}>
            {kind}
          </Button>
        ))}
        <Button variant="tertiary" onClick={(event) => setAnchor(anchor ? null : event.currentTarget)}>
          Popover
        </Button>
        <PortalTooltip content="Includes the booking fee and the venue's levy.">
          <Button variant="ghost">Hover card</Button>
        </PortalTooltip>
      </div>
      <FilterConditionBuilder items={items} conditions={conditions} onChange={setConditions} />
      <PopoverPanel open anchor={anchor} onClose={() => setAnchor(null)} ariaLabel="Colour">
        <ColorInput label="Brand colour" value={color} onChange={setColor} />
      </PopoverPanel>
      <Drawer
        open={isOpen("Drawer")}
        onClose={closeAll}
        title="Edit the venue"
        footer={<Button onClick={() => open({ kind: "Actions" })}>Remove</Button>}
      >
        <AddressAutocompleteInput
          placeholder="Search for a venue"
          value={place}
          onChange={setPlace}
          results={results}
          onSearch={() => setResults(places)}
          onClear={() => setResults([])}
          onPick={({ name }) => setPlace(name)}
        />
      </Drawer>
      <Drawer open={isOpen("Sheet")} onClose={closeAll} side="bottom" title="Filters">
        Nothing to filter by.
      </Drawer>
      <ActionModal
        isOpen={isOpen("Actions")}
        content="The venue is removed from this event."
        onAction={closeAll}
        onClose={() => close("Actions")}
      />
      <ModalDeactivate
        deleting={isOpen("Deactivate")}
        deactivateLabel="Deactivate"
        handleDeactivate={closeAll}
        handleCancelDeactivate={closeAll}
      />
    </div>
  );
}

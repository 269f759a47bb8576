/*
 * Shows a tab strip whose selection lives in this component, and below it tooltips on each side of
 * a button and on a disabled one. Choosing a tab changes only the strip, as no content hangs on
 * it.
 */
import { useState } from "react";
import { Button } from "../actions/Button";
import { OverlayTrigger } from "../popups/OverlayTrigger";
import { TabsGroup } from "./TabsGroup";

/**
 * The disabled entry brings its own tooltip, which `Tab` shows only while the tab is disabled.
 */
const tabs = [
  { value: "basics", label: "Basics" },
  { value: "tickets", label: "Tickets" },
  { value: "guests", label: "Guests and their friends" },
  { value: "money", label: "Money", disabled: true, disabledTooltip: "Add a bank account first." },
  { value: "look", label: "Appearance" },
];
/**
 * `as const` keeps the four literals as types; a plain array would widen them to `string`.
 */
const sides = ["top", "right", "bottom", "left"] as const;

export default function TabsGroupExample() {
  // `onChange` passes a name as its second argument, which the state setter ignores.
  const [tab, setTab] = useState("basics");
  return (
    <div className="tw:flex tw:flex-col tw:gap-5">
      <TabsGroup aria-label="Event" tabs={tabs} selectedValue={tab} onChange={setTab} />
      <div className="tw:flex tw:flex-wrap tw:justify-center tw:gap-3">
        {sides.map((side) => (
          <OverlayTrigger key={side} tooltip="Guests see this on their ticket." placement={side} offsetValue={6}>
            <Button variant="tertiary">{side}</Button>
          </OverlayTrigger>
        ))}
        <OverlayTrigger tooltip="Sold out since Friday." placement="top" offsetValue={6}>
          <Button disabled>Disabled</Button>
        </OverlayTrigger>
      </div>
    </div>
  );
}

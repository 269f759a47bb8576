/*
 * Shows the segmented switch in three layouts next to a slider, two switch fields and a banner,
 * with sample data. The state lives in this one component and reaches the controls through their
 * props, so they can be tried out.
 */
import { useState } from "react";
import { RangeSlider } from "./RangeSlider";
import { SegmentedSwitch } from "./SegmentedSwitch";
import { StatusBanner } from "../status/StatusBanner";
import { SwitchField } from "./SwitchField";

/**
 * "year" is there to show a disabled option; pressing it changes nothing.
 */
const options = [
  { value: "day", label: "Day" },
  { value: "week", label: "This week" },
  { value: "month", label: "Month" },
  { value: "year", label: "Year", disabled: true },
];

export default function SegmentedSwitchExample() {
  const [value, setValue] = useState("week");
  // Starts on the slider's grid, which runs from 0 in steps of 5.
  const [share, setShare] = useState(35);
  const [isOn, setOn] = useState(true);
  // The three switches share these props, so a choice in one shows in the others too, and their
  // differences come down to layout.
  const period = { options, value, onChange: setValue, ariaLabel: "Period" };
  return (
    <div className="tw:grid tw:grid-cols-1 tw:items-start tw:gap-5 tw:md:grid-cols-2">
      <div className="tw:flex tw:flex-col tw:gap-3">
        <SegmentedSwitch {...period} size="small" isAutoWidth />
        <SegmentedSwitch {...period} />
        <SegmentedSwitch {...period} size="large" isFullWidth stackOnSmallScreens />
        <RangeSlider
          ariaLabel="Share"
          max={100}
          step={5}
          value={share}
          onChange={setShare}
          markers={[{ value: 60, label: "Usual" }]}
        />
      </div>
      <div className="tw:flex tw:flex-col tw:gap-4">
        <SwitchField
          label="Waiting list"
          description="Guests can queue once the event sells out."
          checked={isOn}
          onChange={(_, next) => setOn(next)}
        />
        <SwitchField
          label="Resale"
          description="Guests can sell their tickets on."
          note="Not available in this region."
          disabled
        />
        <StatusBanner tone="success" title="Checked in" message="Sam Okafor, general admission" />
      </div>
    </div>
  );
}

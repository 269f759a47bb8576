/*
 * Shows switches, checkboxes, chips and a radio group next to each other in their different
 * states. One boolean drives the live controls outside the radio group: they share one handler, so
 * a press on any of them moves them all. The radio group has a state of its own. The disabled and
 * read-only samples get no handler.
 */
import { useState } from "react";
import { SelectableTile } from "./SelectableTile";
import { Toggle } from "./Toggle";
import { TwCheckbox } from "./TwCheckbox";
import { TwRadioGroupField } from "../form/TwRadioGroupField";

export default function ToggleExample() {
  const [isOn, setOn] = useState(true);
  const [who, setWho] = useState("all");
  // Turns round the state and ignores what the control reports, because some controls show the
  // opposite of `isOn`. While it is true, a press on the bare switch reports true, and yet the
  // state has to become false.
  const flip = () => setOn(!isOn);
  return (
    <div className="tw:grid tw:gap-6 tw:md:grid-cols-3">
      <div className="tw:flex tw:flex-col tw:items-start tw:gap-3">
        <Toggle checked={isOn} onChange={flip} onText="On sale" offText="Paused" subText="Guests can buy tickets." />
        <Toggle checked={!isOn} onChange={flip} aria-label="Bare" />
        <Toggle checked disabled onText="Always on" />
        <Toggle checked={false} disabled offText="Not available" />
      </div>
      <div className="tw:flex tw:flex-col tw:items-start tw:gap-3">
        <TwCheckbox checked={isOn} onChange={flip} label="Send me a summary each morning" />
        <TwCheckbox checked={false} indeterminate readOnly label="Some of them" />
        <TwCheckbox checked disabled readOnly label="Included" />
        <TwCheckbox checked={false} disabled readOnly label="Not available" />
        <div className="tw:flex tw:flex-wrap tw:gap-2">
          <SelectableTile variant="chip" selected={isOn} onClick={flip}>
            Music
          </SelectableTile>
          <SelectableTile variant="chip" selected={!isOn} onClick={flip}>
            Comedy
          </SelectableTile>
          <SelectableTile variant="chip" disabled>
            Film
          </SelectableTile>
        </div>
      </div>
      <TwRadioGroupField
        label="Who may buy"
        value={who}
        onChange={setWho}
        groups={[
          { value: "all", label: "Everyone" },
          { value: "code", label: "Guests with a code", description: "Each code works once.", component: "Codes…" },
          { value: "none", label: "Nobody yet", disabled: true },
        ]}
      />
    </div>
  );
}

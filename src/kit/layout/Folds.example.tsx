/*
 * Shows the kit's folding cards, panels and rows next to each other with sample content, in one
 * column that becomes two on a large screen. A single on/off state drives the waiting list card
 * and both access rows, so pressing one of them moves the others. The remaining pieces keep their
 * own state or have a fixed one.
 */
import { useState } from "react";
import { Button } from "../actions/Button";
import { DetailAccordion } from "../classic/DetailAccordion";
import { CollapsibleCard } from "./CollapsibleCard";
import { CollapsibleSection } from "./CollapsibleSection";
import { DashboardPanel } from "../classic/DashboardPanel";
import { DisclosurePanel } from "./DisclosurePanel";
import { Input } from "../inputs/Input";
import { ToggleCard } from "../inputs/ToggleCard";
import { ToggleListRow } from "../classic/fields/ToggleListRow";

export default function FoldsExample() {
  // The password row shows this value and the link row its opposite, so exactly one of them is on.
  // Switching the link row on passes true, which stores false: the password row goes off and
  // folds, and the waiting list card goes off with it.
  const [isOn, setOn] = useState(true);
  // One element used in two places, the venue card and the access panel. React mounts a separate
  // button for each, so they share no state.
  const change = (
    <Button variant="tertiary" size="xs">
      Change
    </Button>
  );
  // The resale card has a fixed `checked` and a handler that does nothing, so it stays off.
  return (
    <div className="tw:grid tw:grid-cols-1 tw:items-start tw:gap-4 tw:lg:grid-cols-2">
      <CollapsibleCard title="Venue" icon="location-pin" required status="Saved" rightAction={change}>
        <Input aria-label="Venue" defaultValue="Lantern Hall" />
      </CollapsibleCard>
      <CollapsibleCard title="Advanced options" icon="fa-flask" closed>
        Rarely needed.
      </CollapsibleCard>
      <ToggleCard
        title="Waiting list"
        iconName="clock-2"
        checked={isOn}
        onChange={setOn}
        subText="Fans can queue once you sell out."
        footer="12 people are waiting."
      >
        <Input aria-label="Message" placeholder="Message to those who wait" />
      </ToggleCard>
      <ToggleCard title="Resale" iconName="refund" checked={false} onChange={() => {}} disabled required />
      <DashboardPanel title="Access" actions={change} isGradientBg>
        <div>
          <ToggleListRow
            iconName="lock"
            title="Password"
            securityLabel="More secure"
            securityLevel="more"
            checked={isOn}
            expanded={isOn}
            onToggleChange={setOn}
          >
            <Input aria-label="Password" />
          </ToggleListRow>
          <ToggleListRow
            iconName="link"
            title="Open to anyone with the link"
            securityLabel="Less secure"
            checked={!isOn}
            onToggleChange={(next) => setOn(!next)}
          />
        </div>
      </DashboardPanel>
      <div className="tw:flex tw:flex-col tw:gap-3">
        <DisclosurePanel title="How fees are worked out">Per ticket, before tax.</DisclosurePanel>
        <CollapsibleSection title="Who receives it">Everyone who holds a ticket.</CollapsibleSection>
        <DetailAccordion>Payouts arrive two days after the event.</DetailAccordion>
      </div>
    </div>
  );
}

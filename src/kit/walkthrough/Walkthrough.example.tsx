/*
 * Renders a small sales page that can be toured, with its own host, its own replay button and
 * invented figures. The definition gives each step an anchor name, the markup puts those names on
 * its elements, and the overlay finds the elements again through them. One step has its element
 * only while a local switch is on, and another lies below a tall spacer, so both passing over a
 * step and scrolling to one can be tried here.
 */
import { useState } from "react";
import { Button } from "../actions/Button";
import { useWalkthrough } from "./useWalkthrough";
import { above, below, leftOf, rightOf, walkthrough } from "./walkthrough";
import { WalkthroughHost } from "./WalkthroughHost";
import { WalkthroughReplayButton } from "./WalkthroughReplayButton";

// Its texts are those of the real page.
const brandSales = walkthrough("brand-sales-v1", {
  filter: below("brand-sales-filter"),
  compare: leftOf("brand-sales-compare"),
  period: rightOf("brand-sales-period"),
  tiles: below("brand-sales-tiles"),
  export: below("brand-sales-export"),
  events: above("brand-sales-events"),
});

/**
 * The names double as React keys, so they must differ from one another.
 */
const figures = [
  ["Tickets sold", "1,284"],
  ["Revenue", "£38,210"],
  ["Orders", "612"],
];
const events = ["Harbour Lights", "Winter Garden Ball", "Late Museum", "Rooftop Cinema", "Canal Regatta"];

/** Plays by itself on the first visit of this browser, and again from the compass. */
export default function WalkthroughExample() {
  // While this is false the export has no anchor. The steps present are then 0, 1, 2, 3 and 5:
  // Next goes from the tiles straight to the events, and the card counts five steps. Pressing the
  // switch during a tour ends it, as any click outside the card does, so show the export first and
  // then replay.
  const [hasExport, setExport] = useState(false);
  useWalkthrough(brandSales);
  const { anchors } = brandSales;
  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <WalkthroughHost sessionOwnerId={null} />
      <header className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <h3 className="tw:flex-1 tw:text-xl tw:font-semibold">Sales</h3>
        <Button variant="tertiary" data-walkthrough={anchors.filter}>
          All events
        </Button>
        <Button variant="tertiary" data-walkthrough={anchors.compare}>
          Compare
        </Button>
        <WalkthroughReplayButton config={brandSales} />
      </header>
      <Button variant="tertiary" className="tw:self-start" data-walkthrough={anchors.period}>
        Last 30 days
      </Button>
      <div data-walkthrough={anchors.tiles} className="tw:grid tw:grid-cols-1 tw:gap-3 tw:sm:grid-cols-3">
        {figures.map(([name, value]) => (
          <div key={name} className="tw:rounded-card tw:border tw:border-line tw:p-4">
            <div className="tw:text-sm tw:text-ink-soft">{name}</div>
            <div className="tw:text-2xl tw:font-semibold">{value}</div>
          </div>
        ))}
      </div>
      <Button variant="ghost" className="tw:self-start" onClick={() => setExport(!hasExport)}>
        {hasExport ? "Hide the export" : "Show the export, which the tour passes over"}
      </Button>
      {hasExport && (
        <Button variant="tertiary" className="tw:self-start" data-walkthrough={anchors.export}>
          Export
        </Button>
      )}
      <div className="tw:h-[700px] tw:rounded-card tw:bg-sunken" />
      <ul
        data-walkthrough={anchors.events}
        className="tw:divide-y tw:divide-line tw:rounded-card tw:border tw:border-line"
      >
        {events.map((event) => (
          <li key={event} className="tw:px-4 tw:py-3">
            {event}
          </li>
        ))}
      </ul>
    </div>
  );
}

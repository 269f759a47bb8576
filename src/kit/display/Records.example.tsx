/*
 * Shows the record displays next to each other with made-up data, in one column or, on large
 * screens, two. Nothing is loaded or saved. The cards share one event object, and the lists are
 * repeated over their layouts, so that differences on screen come from the props alone.
 */
import { MemoryRouter } from "react-router";
import { Badge } from "../badges/Badge";
import { DefinitionItem, DefinitionList } from "./DefinitionList";
import { EventSummaryCard } from "./EventSummaryCard";
import { PersonCell } from "../table/PersonCell";
import { PressableCard, RowCard } from "../layout/RowCard";
import { RecordList, RecordRow } from "./RecordList";
import { Timeline, TimelineItem } from "./Timeline";

/**
 * Goes to the first person cell and the first event card; the others get no items, which shows
 * them without a menu.
 */
const menuItems = [{ key: "view", label: "View" }];
/**
 * Spread into three cards. The `Z` time is the venue's own clock, so the cards show the evening of
 * 5 March to every viewer. There is no `imageUrl`, so each card falls back to the icon, and `to`
 * makes each name a link.
 */
const event = {
  name: "Lantern Nights",
  startDate: "2027-03-05T20:00:00Z",
  place: "Lantern Hall, Rotterdam",
  to: "/event",
};

/**
 * The router has to wrap everything because the event cards render `Link`, which throws outside
 * one; a `MemoryRouter` keeps its location to itself, so a click leaves the browser's address
 * alone. "Curfew" has no value on purpose of showing the dash that stands in for a missing one.
 */
export default function RecordsExample() {
  return (
    <MemoryRouter>
      <div className="tw:grid tw:grid-cols-1 tw:gap-8 tw:*:flex tw:*:flex-col tw:*:gap-4 tw:lg:grid-cols-2">
        <div>
          <PersonCell name="Mara de Vries" email="mara@example.com" eventsAttended={4} menuItems={menuItems} />
          <PersonCell variant="condensed" name="Tomás Ibarra" email="tomas@example.com" eventsAttended={1} />
          <EventSummaryCard {...event} variant="card" menuItems={menuItems} />
          <EventSummaryCard {...event} brandLabel="Lantern Hall" brandTo="/brand" />
          <EventSummaryCard {...event} variant="condensed" />
          <RowCard title="Sound check" badge={<Badge size="small" variant="pending" text="Due" />} onOpen={() => {}}>
            Friday, 16:00, main stage
          </RowCard>
          <PressableCard>Start from last year's plan</PressableCard>
          {[false, true].map((isFramed) => (
            <RecordList key={String(isFramed)} isFramed={isFramed} aria-label="Contracts">
              <RecordRow
                title="The Night Herons"
                notes={["Lantern Nights", "Artist", "€4,500"]}
                rowMenu={[{ label: "Edit" }, { label: "Delete", variant: "danger" }]}
              >
                <Badge size="small" variant="success" text="Signed" />
              </RecordRow>
              <RecordRow
                isStacked
                title="Harbour Sound"
                notes={["Lantern Nights, Rotterdam", "Waits for their papers"]}
              >
                Due 3 March
              </RecordRow>
            </RecordList>
          ))}
        </div>
        <div>
          <Timeline ariaLabel="History">
            <TimelineItem title="Paid out" tone="success" timestamp="Today, 09:12" meta="By Mara" />
            <TimelineItem title="Held for review" tone="warning" timestamp="Yesterday">
              The bank asked for an invoice.
            </TimelineItem>
            <TimelineItem title="Requested" timestamp="2 March" />
          </Timeline>
          {(["grid", "rows"] as const).map((layout) => (
            <DefinitionList key={layout} layout={layout}>
              <DefinitionItem label="Capacity">2,000</DefinitionItem>
              <DefinitionItem label="Doors">19:30</DefinitionItem>
              <DefinitionItem label="Curfew" />
            </DefinitionList>
          ))}
        </div>
      </div>
    </MemoryRouter>
  );
}

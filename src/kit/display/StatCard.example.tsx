/*
 * Shows sample tiles side by side, so that `StatCard` can be looked at in its different forms:
 * rows of three, four and five cards, then the three wing corners, then rings at 0, 62 and 100
 * percent. The rows are cut from one shared array of elements, so a change to a card shows in all
 * the rows that hold it. The router around them is needed because the card with `linkTo` draws a
 * `Link`, which throws outside one.
 */
import { MemoryRouter } from "react-router";
import { STAT_CARD_BG, StatCard } from "./StatCard";
import { StatCardsAutoBg } from "../classic/StatCardsAutoBg";

/**
 * The order counts, as the rows take cards from the front: three leave out the clickable "d", and
 * four leave out "e", which has no icon.
 */
const cards = [
  <StatCard key="a" iconName="stat-ticket" value="1,284" title="Tickets sold" footer="Of 2,000" />,
  <StatCard key="b" iconName="money" value="€48,920.50" title="Revenue" subStat="+12%" subStatVariant="success" />,
  <StatCard key="c" iconName="traffic" value="9,310" title="Page views" linkTo="/views" />,
  <StatCard key="d" iconName="users" value="412" title="Guests checked in" onClick={() => {}} />,
  <StatCard key="e" value="64%" title="Returning buyers" />,
];

export default function StatCardExample() {
  return (
    <MemoryRouter>
      <div className="tw:flex tw:flex-col tw:gap-6">
        <StatCardsAutoBg>{cards.slice(0, 3)}</StatCardsAutoBg>
        <StatCardsAutoBg>{cards.slice(0, 4)}</StatCardsAutoBg>
        <StatCardsAutoBg>{cards}</StatCardsAutoBg>
        <div className="tw:grid tw:gap-3 tw:md:grid-cols-3">
          <StatCard bg={STAT_CARD_BG.BottomLeft} iconName="team" value="18" title="Crew on site" />
          <StatCard bg={STAT_CARD_BG.BottomMid} iconName="team" value="18" title="Crew on site" />
          <StatCard bg={STAT_CARD_BG.BottomRight} iconName="team" value="18" title="Crew on site" />
        </div>
        <div className="tw:grid tw:gap-3 tw:md:grid-cols-3">
          {[0, 62, 100].map((percentage) => (
            <StatCard
              key={percentage}
              percentage={percentage}
              gradient={{ from: "var(--tw-color-chart-1)", to: "var(--tw-color-chart-7)" }}
              value="1,240"
              title="Sold of 2,000"
            />
          ))}
        </div>
      </div>
    </MemoryRouter>
  );
}

/*
 * Shows figures built from shares, levels and ranks, several in more than one state so that small
 * and large values can be compared. All data is fixed and written in place, apart from the tickets
 * and the drawing. The components don't share state; the cards only arrange them in a grid.
 */
import { Card } from "../layout/Card";
import { CalloutDonutChart } from "../classic/charts/CalloutDonutChart";
import { chartColors } from "./chart-colors";
import { DonutPieChart } from "./DonutPieChart";
import { LevelGauge } from "../classic/charts/LevelGauge";
import { LineDrawing, type Drawing } from "../classic/charts/LineDrawing";
import { HorizontalPercentBar } from "./percent-bars";
import { RankTrack } from "../classic/charts/RankTrack";
import { RewardLevelProgress } from "./RewardLevelProgress";
import { RingStatCard } from "../classic/charts/RingStatCard";
import { ShareRateGraph } from "./ShareRateGraph";
import { SplitBar } from "./SplitBar";
import { StackedAmountBar } from "../classic/charts/StackedAmountBar";
import { ValueOfTotalGraphic } from "../classic/charts/ValueOfTotalGraphic";

/**
 * Feeds both donuts, with a total of 1,182. The range is wide on purpose of comparison: general
 * admission is about 69% and guests about 1%, so a very thin segment appears beside a dominant
 * one.
 */
const tickets = [
  { label: "General admission", value: 820 },
  { label: "Early bird", value: 310 },
  { label: "VIP", value: 40 },
  { label: "Guests", value: 12 },
];
/**
 * A closed outline with a curved top, from 150 to 750 across. The text is placed at 450, halfway
 * between, and inside the outline's height.
 */
const drawing: Drawing = {
  elements: [
    {
      id: "stage",
      element: { kind: "path", d: "M150 400V150Q450 20 750 150V400Z", filled: true, stroke_width: 6, tone: "accent" },
    },
    { id: "name", element: { kind: "text", x: 450, y: 290, font_size: 56, text: "Main stage" } },
  ],
};
/**
 * Stacks several figures in one card. The class names are written out whole because Tailwind finds
 * them by scanning the source text.
 */
const column = "tw:flex tw:flex-col tw:gap-8";

/**
 * Amounts and shares are given separately, so they have to be changed together: 9,512 and 1,968
 * are 58% and 12% of 16,400. The last item of the stacked bar is that whole, not a further part.
 * The weights 6, 3 and 1 of the split bar match €600, €300 and €100 in the same way. The second
 * reward level and the second percent bar show low values, the former in its mobile form.
 */
export default function FiguresExample() {
  return (
    <div className="tw:grid tw:grid-cols-1 tw:gap-4 tw:lg:grid-cols-2">
      <Card title="Check-ins">
        <DonutPieChart data={tickets} showPercentage />
      </Card>
      <Card title="Tickets">
        <CalloutDonutChart items={tickets} totalLabel="Sold" />
      </Card>
      <Card title="Sharing" contentClassName={column}>
        <ShareRateGraph shareRate={24.5} />
        <ShareRateGraph shareRate={3} />
        <ValueOfTotalGraphic
          value={4820}
          total={16400}
          currencySymbol="€"
          leftLabel="From referrals"
          totalLabel="All sales"
        />
      </Card>
      <Card title="Shares" contentClassName={column}>
        <StackedAmountBar
          currency="€"
          items={[
            { percent: 58, value: 9512, valueLabel: "58%", legendLabel: "Paid out" },
            { percent: 12, value: 1968, valueLabel: "12%", legendLabel: "On its way" },
            { percent: 100, value: 16400, legendLabel: "Total" },
          ]}
        />
        <SplitBar
          ariaLabel="Budget"
          segments={[
            { id: "search", weight: 6, label: "Search", amountLabel: "€600" },
            { id: "social", weight: 3, label: "Social", amountLabel: "€300" },
            { id: "video", weight: 1, label: "Video", amountLabel: "€100", belowFloor: true },
          ]}
        />
        <RankTrack
          ownedRank={4.2}
          competitorRank={42}
          ownedLabel="You"
          competitorLabel="Dock Club"
          topLabel="Top three"
        />
        <div>
          <HorizontalPercentBar percent={64} value="€9,512" currencySymbol="€" isValueDisplayedOnBar />
          <HorizontalPercentBar percent={4} />
        </div>
        <RingStatCard percentage={62} gradient={chartColors.green} value="1,240" title="Checked in" />
      </Card>
      <Card title="Rewards" contentClassName="tw:flex tw:flex-wrap tw:items-center tw:justify-around tw:gap-6">
        <RewardLevelProgress level="gold" percent={50} tickets={10} />
        <RewardLevelProgress level="bronze" percent={10} tickets={1} isMobile />
      </Card>
      <Card title="Drawings" contentClassName="tw:grid tw:grid-cols-2 tw:items-center tw:gap-4">
        <LevelGauge level={5} />
        <LineDrawing title="Stage" drawing={drawing} />
      </Card>
    </div>
  );
}

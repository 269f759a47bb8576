/*
 * Tells a trader the code and zone of their pitch, draws the map around it and names what is
 * nearby. The card first works out whether the map's frame has a height to draw; if so,
 * PitchDrawing scales each point from the frame to the drawing's units. Both ask the same function
 * for the height, so the check also keeps the drawing from dividing by zero.
 */
import { Card } from "@/kit/layout/Card";
import { comma } from "@/kit/values/sentences";
import { useTraderLabels } from "@/site/useTraderLabels";
import type { PitchMap, TraderPage } from "./trader-link";

/** The drawing's own units; it is shown as wide as its card. */
const WIDTH = 320;
/**
 * Limits the sentence of names, not the drawing, which goes through all items.
 */
const MOST_NEIGHBOURS = 12;

/**
 * The frame's sides are parts of the plan's width and height, so the aspect brings them to one
 * measure. A frame 0.2 wide and 0.1 high on a plan of aspect 0.5 gives 320 × 0.1 × 0.5 / 0.2 = 80.
 * No width gives 0, and then nothing is drawn.
 */
const heightOf = ({ frame, aspect }: PitchMap): number =>
  frame.width ? (WIDTH * frame.height * aspect) / frame.width : 0;

/** Where on the site they trade. */
export function TraderPitchCard({ pitch }: { pitch: NonNullable<TraderPage["yourPitch"]> }) {
  const { t } = useTraderLabels();
  const { code, zone, map } = pitch;
  // Own and nameless items are left out before the cut, so they use up none of the places.
  const neighbours = map?.items.filter(({ yours, name }) => !yours && name).slice(0, MOST_NEIGHBOURS) ?? [];
  return (
    <Card title={t("portal.pitch.title")} contentClassName="tw:flex tw:flex-col tw:gap-3">
      <p className="tw:text-lg tw:font-medium">
        {zone ? t("portal.pitch.inZone", { code, zone }) : t("portal.pitch.code", { code })}
      </p>
      {map && heightOf(map) > 0 && <PitchDrawing map={map} code={code} />}
      {neighbours.length > 0 && (
        <p className="tw:text-sm tw:text-ink-soft">
          {t("portal.pitch.nearby", { places: neighbours.map(({ name }) => name).join(comma()) })}
        </p>
      )}
    </Card>
  );
}

function PitchDrawing({ map, code }: { map: PitchMap; code: string }) {
  const { t } = useTraderLabels();
  const { frame, items } = map;
  const height = heightOf(map);
  // Moves a point to the frame's corner, then stretches it: with the frame at x 0.4 and 0.2 wide,
  // a point at 0.5 lands at 160, the middle.
  const place = ([x, y]: [number, number]): [number, number] => [
    ((x - frame.x) / frame.width) * WIDTH,
    ((y - frame.y) / frame.height) * height,
  ];
  return (
    <svg
      role="img"
      aria-label={t("portal.pitch.mapLabel", { code })}
      viewBox={`0 0 ${WIDTH} ${height}`}
      className="tw:w-full tw:max-w-lg tw:rounded-control tw:border tw:border-line tw:bg-sunken"
    >
      {items.map(({ points, yours, name }, index) => {
        // No points draw nothing, one becomes a circle, two or more a polygon.
        const [first, ...others] = points.map(place);
        if (!first) return null;
        const look = yours
          ? "tw:fill-accent/40 tw:stroke-accent tw:stroke-3"
          : "tw:fill-ink/5 tw:stroke-ink-faint tw:stroke-1";
        const title = <title>{yours && others.length ? t("portal.pitch.yours", { code }) : name}</title>;
        return others.length ? (
          <polygon key={index} points={[first, ...others].join(" ")} className={look}>
            {title}
          </polygon>
        ) : (
          <circle key={index} cx={first[0]} cy={first[1]} r={yours ? 10 : 6} className={look}>
            {title}
          </circle>
        );
      })}
    </svg>
  );
}

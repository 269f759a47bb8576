// The badges on paper: each fills a page of its own.
import { queryOptions } from "@tanstack/react-query";
import type { CSSProperties, ReactElement, ReactNode } from "react";
import { apiClient } from "@/kernel/api/api-client";
import { flag, id, list, number, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { holdsSecret } from "@/kernel/cache/query-options";
import { keyOfPath } from "@/kernel/cache/refresh";
import { drawQrCode, DrawnQrCode, type QrDrawing } from "@/kit/display/QrCode";
import { labelled } from "@/kit/values/labelled";
import { comma } from "@/kit/values/sentences";
import { toSafeAddress } from "@/kit/values/web-address";
import { zoneColour } from "../zone-colours";

const PassBadge = record({
  id,
  personName: text,
  photoUrl: text,
  role: text,
  organisation: text,
  passTypeName: text,
  zones: list(record({ id, name: text, colour: text })),
  /** None for every day. */
  validDates: list(text),
  /** A day. */
  meals: number,
  parking: flag,
  vehiclePlate: text,
  /** "" while the pass isn't issued. */
  qrCode: text,
});

/**
 * The answer's fields together with the drawing. `code` is undefined where `qrCode` is empty, and
 * the card then prints the `notIssued` text in its place.
 */
export interface PassBadge extends Infer<typeof PassBadge> {
  code: QrDrawing | undefined;
}

/** Servers refuse a long address. */
const MOST_IDS = 100;
/**
 * Requests under way at the same time.
 */
const SIDE_BY_SIDE = 4;
/** A gate takes a code that is typed, as from a wet badge, and nobody types a longer one. */
const MOST_TYPED = 20;

/** With their codes drawn, so that none is missing on paper. */
export function badgesQuery(eventId: string, passIds: readonly string[]) {
  const path = `event/${eventId}/passes/badges`;
  // The ids are part of the key in their order, so another selection, or the same one sorted
  // differently, is fetched and kept separately.
  return queryOptions({
    queryKey: [...keyOfPath(path), passIds],
    async queryFn({ signal }): Promise<PassBadge[]> {
      const read = async (ids: string[]) =>
        readAnswer(list(PassBadge), await apiClient.get(path, { params: { ids: ids.join(",") }, signal }));
      const left = [...passIds];
      const badges = [];
      while (left.length) {
        // `splice` empties `left` as it goes, which ends the loop. For 450 ids the first round
        // sends four requests of 100, and the second one of 50, its three empty parts being
        // dropped. `Promise.all` keeps the order of the parts, and one failed request fails the
        // whole query.
        const parts = Array.from({ length: SIDE_BY_SIDE }, () => left.splice(0, MOST_IDS));
        badges.push(...(await Promise.all(parts.filter((ids) => ids.length).map(read))).flat());
      }
      // Every drawing is asked for before the first is awaited. `codes` has one entry for each
      // badge, undefined without a code, so that `place` finds the right one.
      const codes = badges.map(({ qrCode }) => (qrCode ? drawQrCode(qrCode) : undefined));
      return Promise.all(badges.map(async (badge, place) => ({ ...badge, code: await codes[place] })));
    },
    ...holdsSecret,
  });
}

/**
 * Texts are CSS lengths, and `padding` may hold two. A photo is a quarter higher than wide: 120
 * gives 150, 56 gives 70.
 */
interface BadgeSize {
  width: string;
  height: string;
  /** Widths in pixels. */
  photo: number;
  qr: number;
  strip: string;
  padding: string;
  /** In points, from the name to the smallest line. */
  fonts: { name: number; role: number; organisation: number; type: number; facts: number; event: number };
}

/**
 * `satisfies` checks each size yet keeps the keys, so BadgeSizeName allows just these and grows
 * with a new entry.
 */
export const BADGE_SIZES = {
  a6: {
    width: "148mm",
    height: "105mm",
    photo: 120,
    qr: 130,
    strip: "10mm",
    padding: "5mm",
    fonts: { name: 20, role: 12, organisation: 11, type: 12, facts: 10, event: 9 },
  },
  cr80: {
    width: "85.6mm",
    height: "53.98mm",
    photo: 56,
    qr: 72,
    strip: "5mm",
    padding: "2mm 3mm",
    fonts: { name: 12, role: 8, organisation: 8, type: 8, facts: 7, event: 7 },
  },
} satisfies Record<string, BadgeSize>;
export type BadgeSizeName = keyof typeof BADGE_SIZES;

/**
 * The texts are handed in, as nothing here calls a hook for them.
 */
interface BadgeLabels {
  eventName: string;
  notIssued: string;
  zones: string;
  days: string;
  meals: string;
  parking: string;
  qrLabel: string;
  photoAlt: (name: string) => string;
  daysLabel: (days: readonly string[]) => string;
  mealsLabel: (perDay: number) => string;
}

const ON_SCREEN =
  "main{display:flex;flex-direction:column;align-items:center;gap:6mm;padding:6mm 0;background:#f2f2f2}";
/**
 * Has to come after ON_SCREEN, as both style `main` equally strongly and the later rule wins.
 * `!important` is needed against the border in the card's inline style. `main` becomes a block
 * because page breaks inside a flex container are unreliable.
 */
const ON_PAPER =
  "@media print{main{display:block;padding:0;background:none}.badge{border:0!important;page-break-after:always}}";

/** As `PrintDialog` takes it. Names and notes come from outside, and are text here whatever they hold. */
export const buildBadgeDocument = (
  badges: readonly PassBadge[],
  size: BadgeSizeName,
  labels: BadgeLabels,
): ReactElement => (
  <main>
    <style>{ON_SCREEN + ON_PAPER}</style>
    {badges.map((badge) => (
      <BadgeCard key={badge.id} badge={badge} size={BADGE_SIZES[size]} labels={labels} />
    ))}
  </main>
);

/** What is too long for the badge gets smaller, as it would be cut off. */
function fitText(column: HTMLElement | null): void {
  // Tries 100%, 95% and so on down to 30%, and stops at the first that fits. Starting from 100
  // each time lets a text grow again once it is shorter. What doesn't fit at 30% stays at that
  // size, and the card cuts it off. React passes null when it lets go of the element, and the loop
  // then does nothing.
  for (let zoom = 100; column && zoom >= 30; zoom -= 5) {
    column.style.zoom = `${zoom}%`;
    if (column.scrollHeight <= column.clientHeight) return;
  }
}

function BadgeCard({ badge, size, labels }: { badge: PassBadge; size: BadgeSize; labels: BadgeLabels }) {
  const { personName, role, organisation, passTypeName, zones, vehiclePlate } = badge;
  const { width, height, fonts } = size;
  // Without an address no image is drawn, and the text column takes up its room.
  const photo = toSafeAddress(badge.photoUrl);
  const meals = labels.mealsLabel(badge.meals);
  // An empty value leaves the label alone: parking without a plate prints just its label.
  const fact = (label: string, value: string) => (
    <Line points={fonts.facts}>{value ? labelled(label, value) : label}</Line>
  );
  // `minHeight: 0` below keeps the row within the card's height however long the texts are.
  // Without it the column would grow with them, and `fitText` would see nothing to shrink.
  return (
    <section
      className="badge"
      style={{
        width,
        height,
        boxSizing: "border-box",
        display: "flex",
        flexDirection: "column",
        overflow: "hidden",
        border: "1px solid #ccc",
        background: "#fff",
        breakInside: "avoid",
      }}
    >
      <div style={{ display: "flex", height: size.strip, flexShrink: 0, printColorAdjust: "exact" }}>
        {(zones.length ? zones : [{ id: "", colour: "" }]).map(({ id: zone, colour }) => (
          <span key={zone} style={{ flex: 1, background: zoneColour(colour) }} />
        ))}
      </div>
      <div style={{ display: "flex", flex: 1, minHeight: 0, gap: "3mm", padding: size.padding }}>
        {photo && (
          <img
            src={photo}
            alt={labels.photoAlt(personName)}
            width={size.photo}
            height={Math.round(size.photo * 1.25)}
            style={{ objectFit: "cover", borderRadius: "2mm", flexShrink: 0 }}
          />
        )}
        <div
          // Anew at each drawing, as the texts and the size change.
          ref={(column) => fitText(column)}
          style={{ display: "flex", flexDirection: "column", flex: 1, minWidth: 0, gap: "1mm" }}
        >
          <Line points={fonts.event} color="#555">
            {labels.eventName}
          </Line>
          <Line points={fonts.name} fontWeight={700}>
            {personName}
          </Line>
          {role && <Line points={fonts.role}>{role}</Line>}
          {organisation && (
            <Line points={fonts.organisation} color="#444">
              {organisation}
            </Line>
          )}
          {passTypeName && (
            <Line points={fonts.type} fontWeight={700}>
              {passTypeName}
            </Line>
          )}
          {zones.length > 0 && fact(labels.zones, zones.map(({ name }) => name).join(comma()))}
          {fact(labels.days, labels.daysLabel(badge.validDates))}
          {meals && fact(labels.meals, meals)}
          {badge.parking && fact(labels.parking, vehiclePlate)}
        </div>
        <div style={{ alignSelf: "flex-end", flexShrink: 0, maxWidth: size.qr }}>
          {badge.code ? (
            <>
              <DrawnQrCode drawing={badge.code} size={size.qr} padding="none" ariaLabel={labels.qrLabel} />
              {badge.qrCode.length <= MOST_TYPED && (
                <Line points={size.fonts.event} textAlign="center">
                  {badge.qrCode}
                </Line>
              )}
            </>
          ) : (
            <Line points={8} color="#a00">
              {labels.notIssued}
            </Line>
          )}
        </div>
      </div>
    </section>
  );
}

/**
 * `look` comes last, so that a colour replaces the default, and a weight follows the `font`
 * shorthand, which would otherwise reset it.
 */
const Line = ({ points, children, ...look }: CSSProperties & { points: number; children: ReactNode }) => (
  <p
    style={{
      margin: 0,
      font: `${points}pt/1.2 Helvetica, Arial, sans-serif`,
      color: "#111",
      overflowWrap: "anywhere",
      ...look,
    }}
  >
    {children}
  </p>
);

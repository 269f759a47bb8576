import { MINUTE } from "../clock.ts";
import { toDecimal } from "../sales/figures.ts";
import { fromApiTime } from "../times.ts";
import { offerRows } from "../workspace/exports.ts";
import type { World } from "../world.ts";
import { setsOf } from "./advances.ts";
import { artists, balanceOf, type ArtistRow } from "./artists.ts";

/** What was agreed, or what has become of it on the schedule. */
function timesOf(world: World, { id, eventId, performance_date, set_time, set_duration_minutes }: ArtistRow) {
  const [set] = performance_date || set_time ? setsOf(world, { eventId, talent_booking_id: Number(id) }) : [];
  if (!set) return { date: performance_date, set_time, set_duration: set_duration_minutes };
  const minutes = set.end_at && (fromApiTime(set.end_at) - fromApiTime(set.start_at)) / MINUTE;
  return { date: set.start_at.slice(0, 10), set_time: set.start_at.slice(11, 16), set_duration: minutes };
}

/** With the columns by which the file can be imported again. */
export function offerArtistsFile(): void {
  offerRows("talent_bookings", (world) =>
    artists(world)
      .all()
      .map((row) => {
        const currency = row.fee_currency ?? "GBP";
        return {
          ...row,
          name: row.display_name,
          ...timesOf(world, row),
          performance_fee_currency: currency,
          performance_fee_amount: toDecimal(row.fee_amount_cents, currency),
          deposit_amount: toDecimal(row.deposit_amount_cents, currency),
          // Where only the deposit was entered, the balance is the rest of the fee.
          balance_amount: toDecimal(row.balance_amount_cents || (row.deposit_amount_cents && balanceOf(row)), currency),
          guest_list: row.guest_list_count,
        };
      }),
  );
}

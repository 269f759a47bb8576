/*
 * Checks that hotel blocks, free rooms, shop orders and rooming lists agree on the same rooms. The
 * tests mostly go through the API as a signed-in user and read the block again after a change.
 * Where a starting point is awkward to reach that way, they alter the tables directly. Figures are
 * room nights: one room for two nights counts as 2.
 */
import { expect, test } from "vitest";
import { advances } from "../../artists/advances.ts";
import { DAY } from "../../clock.ts";
import { shopPathOf } from "../../outside/checkout.ts";
import { paidOf } from "../../sales/figures.ts";
import { salesOf } from "../../sales/ledger.ts";
import { seededDay } from "../../seed.ts";
import { signIn } from "../../test-client.ts";
import { toApiDay } from "../../times.ts";
import { hotelBlocks } from "./blocks.ts";

const ROOMS = "event/101/accommodation";
const BLOCKS = "event/101/hotel-blocks";

test("a room sold in the shop is in the order, the buyers' block and the free rooms, until it is cancelled", async () => {
  const mara = signIn();
  const { world, app } = mara;
  const day = (days: number) => toApiDay(seededDay(world, "101", days));
  // The last night is included, so days 3 to 6 are four nights, and 20 rooms on each make the 80
  // held below.
  const held = { audience: "attendees", room_type_id: 2, first_night: day(3), last_night: day(6), rooms: 20 };
  const { data: block } = await mara.post(BLOCKS, { ...held, rate_amount: "100.00", rate_currency: "GBP" });
  const blockNow = async () => (await mara.get(`${BLOCKS}/${block.id}`)).data.room_nights;
  // Asks for a single night, so the first entry is the one wanted.
  const freeOn = async (night: string) => {
    const grid = await mara.get(`${ROOMS}/availability-grid?property_id=1&date_from=${night}&date_to=${night}`);
    return grid.data.room_types.find((type: { room_type_id: number }) => type.room_type_id === 2).nights[0]
      .available_units;
  };

  // Named and typed as the shop's form sends them. Both nights lie within the block.
  const stay = { room: "2", roomFrom: day(4), roomNights: "2", roomGuests: "2" };
  const buyer = { firstName: "Ida", lastName: "Moss", email: "ida@post.example" };
  const event = world.events.find("101")!;
  const { orders } = salesOf(world, "101");
  // Kept as a number because the order is expected to turn up in this same array.
  const before = orders.length;
  const body = new URLSearchParams({ ...buyer, ...stay, "tickets-202": "1" });
  await app.request(shopPathOf(event), { method: "POST", body });
  expect(orders).toHaveLength(before + 1);
  const order = orders.at(-1)!;
  const [booking] = (await mara.get(`${ROOMS}/bookings?search=ida`)).data;
  // Two nights at the block's 100.00, not at the room type's own 189.00.
  expect(booking).toMatchObject({ order_id: order.id, total: "200.00", nights: 2, status: "confirmed" });
  // The city tax of this property is within the price, so the stay adds exactly 20000 to the
  // ticket and its fee.
  expect(paidOf(order)).toBe(order.tickets[0]!.price + order.tickets[0]!.fee + 20000);
  // One room for two nights picks up 2 of the 80, while a single night loses one room of 20.
  expect(await blockNow()).toEqual({ held: 80, picked_up: 2, left: 78, over: 0 });
  expect(await freeOn(day(4))).toBe(19);

  await mara.post(`${ROOMS}/bookings/${booking.id}/cancel`);
  expect(await freeOn(day(4))).toBe(20);
  expect(await blockNow()).toMatchObject({ picked_up: 0 });
  // A cancelled booking can't be checked in any more.
  expect(await mara.post(`${ROOMS}/bookings/${booking.id}/check-in`)).toMatchObject({ status: 409 });

  // Ten nights from day 0, of which days 3 to 6 belong to the block. Those four are skipped and
  // the other six changed.
  const items = Array.from({ length: 10 }, (_, night) => ({ room_type_id: 2, date: day(night), total_units: 3 }));
  const { data: changed } = await mara.post(`${ROOMS}/inventory/bulk`, { items });
  expect(changed).toEqual({ updated_count: 6, skipped_count: 4, skipped_reasons: { in_hotel_block: 4 } });

  // With its release date a day in the past, the block no longer offers its rooms for that night.
  await mara.patch(`${BLOCKS}/${block.id}`, { release_date: toApiDay(+world.now() - DAY) });
  expect(await freeOn(day(4))).toBe(0);
});

test("whoever stays at the hotel fills its block, and can be taken off it", async () => {
  const mara = signIn();
  const block = async () => (await mara.get(`${BLOCKS}/1`)).data;
  const { stays, room_nights } = await block();
  expect(stays).toHaveLength(4);
  // Six rooms on three nights are 18, of which the four stays fill 12.
  expect(room_nights).toEqual({ held: 18, picked_up: 12, left: 6, over: 0 });
  // A null block takes the stay off the block but not out of the hotel. This one accounts for 3
  // room nights, so 9 remain.
  await mara.post(`${BLOCKS}/stays`, { stay_key: stays[0].stay_key, block_id: null });
  expect((await block()).room_nights.picked_up).toBe(9);
  await mara.post(`${BLOCKS}/1/release`);
  // A release gives back what nobody uses: held drops from 18 to the 9 picked up.
  expect(await block()).toMatchObject({ status: "released", room_nights: { held: 9, picked_up: 9, left: 0 } });
  // The newest entry comes first.
  expect((await block()).history.map(({ kind }: { kind: string }) => kind)).toEqual(["released", "stay_unlinked"]);
});

test("an act takes as many rooms of its block as its team has shared out, until the hotel's list says otherwise", async () => {
  const mara = signIn();
  const pickedUp = async () => (await mara.get(`${BLOCKS}/1`)).data.room_nights.picked_up;
  // One night, so that each room adds exactly 1 to the block.
  const [from, until] = [0, 1].map((day) => toApiDay(seededDay(mara.world, "101", day)));
  // Others stay in this block already, so the test compares with this number.
  const before = await pickedUp();
  const stay = { accommodation_id: 1, check_in_date: from, check_out_date: until };
  await mara.patch("event/101/talent-bookings/3", stay);
  expect(await pickedUp()).toBe(before + 7);
  // Seven is what the list shows already, so it isn't kept as an entry. That is why moving one
  // person to room 8 still raises the number to 8.
  const details = { room_type: "Twin", rooms: 7, hotel_notes: null, expected_version: 0 };
  await mara.patch("event/101/rooming-lists/1/guests/performer/3", details);
  await mara.patch("event/101/advances/3/party/1", { room: "8" });
  expect(await pickedUp()).toBe(before + 8);
  // Five differs from the number shown and is therefore stored, and from then on it wins over the
  // team's rooms. The version is 1 because the first save counted, even though its number wasn't
  // kept.
  await mara.patch("event/101/rooming-lists/1/guests/performer/3", { ...details, rooms: 5, expected_version: 1 });
  expect(await pickedUp()).toBe(before + 5);
});

test("an act whose people have no names yet has one room for two in its block and its costs, until somebody enters a number", async () => {
  const mara = signIn();
  // Without a party nothing is shared out, so the rooms follow from `travel_party_size`.
  advances(mara.world).find("3")!.party = [];
  const [check_in_date, check_out_date] = [0, 1].map((day) => toApiDay(seededDay(mara.world, "101", day)));
  const act = "event/101/talent-bookings/3";
  const pickedUp = async () => (await mara.get(`${BLOCKS}/1`)).data.room_nights.picked_up;
  const before = await pickedUp();
  // The block's increase beside the rooms in the act's costs; the two must match.
  const rooms = async () => [(await pickedUp()) - before, (await mara.get(`${act}/costs`)).data.stays[0].rooms];
  await mara.patch(act, { travel_party_size: 8, accommodation_id: 1, check_in_date, check_out_date });
  // Eight people, two to a room.
  expect(await rooms()).toEqual([4, 4]);
  // Sends no version, which passes as 0 because nothing was saved for this act before.
  await mara.patch("event/101/rooming-lists/1/guests/performer/3", { room_type: "Single", rooms: 7 });
  expect(await rooms()).toEqual([7, 7]);
});

test("guests count in the block of their nights, and its release leaves them their rooms", async () => {
  const mara = signIn();
  const { nights, accommodation_id } = (await mara.get(`${BLOCKS}/1`)).data;
  // Moves the seeded block to a night on which none of these guests stay, so they are left for the
  // new block.
  hotelBlocks(mara.world).find("1")!.rooms = { "2026-01-01": 5 };
  const held = { audience: "team", accommodation_id, first_night: nights[0], last_night: nights.at(-1), rooms: 6 };
  const { data: block } = await mara.post(BLOCKS, held);
  expect(block.room_nights).toMatchObject({ held: 18, picked_up: 12 });
  await mara.post(`${BLOCKS}/${block.id}/release`);
  // The 6 unused room nights go, and the 12 in use stay held.
  expect((await mara.get(`${BLOCKS}/${block.id}`)).data.room_nights).toMatchObject({ held: 12, picked_up: 12 });
});

test("two blocks for the same nights at one hotel share its guests, first those put there by hand", async () => {
  const mara = signIn();
  const { nights, accommodation_id, stays } = (await mara.get(`${BLOCKS}/1`)).data;
  // Two rooms on each of three nights give 6 per block, so the guests' 12 room nights fill both
  // exactly.
  hotelBlocks(mara.world).find("1")!.rooms = Object.fromEntries(nights.map((night: string) => [night, 2]));
  const held = { audience: "team", accommodation_id, first_night: nights[0], last_night: nights.at(-1), rooms: 2 };
  const { data: second } = await mara.post(BLOCKS, held);
  const full = { held: 6, picked_up: 6, left: 0, over: 0 };
  const both = async () => [(await mara.get(`${BLOCKS}/1`)).data, (await mara.get(`${BLOCKS}/${second.id}`)).data];
  expect(await both()).toMatchObject([{ room_nights: full }, { room_nights: full }]);
  const [{ stay_key }] = stays;
  // The stay moved by hand has to get its place in the second block first. The other guests spread
  // over what is left, so both blocks remain full.
  await mara.post(`${BLOCKS}/stays`, { stay_key, block_id: second.id });
  const [one, other] = await both();
  expect([one.room_nights, other.room_nights]).toEqual([full, full]);
  expect(other.stays).toContainEqual(expect.objectContaining({ stay_key }));
});

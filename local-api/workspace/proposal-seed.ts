/*
 * Builds the proposals that the assistant starts with for event 101, from the seeded deals of four
 * acts and a few fixed texts. Each has an action with its payload and the evidence behind it, and
 * some bring their own test of whether they still make sense. At the end every proposal gets its
 * id, its time and a common `stillHolds`, which puts checks on the show, its day and the acts'
 * agents before that own test. The texts are written once, while the tests look at the world each
 * time they are called, so a proposal can lapse when things change.
 */
import { advances } from "../artists/advances.ts";
import { artists } from "../artists/artists.ts";
import { CONTRACT, contracts, remindedNow, whyOff } from "../artists/contracts.ts";
import { isPaid } from "../artists/payables.ts";
import { dealsOf } from "../artists/seed-deals.ts";
import { HOUR } from "../clock.ts";
import { hasEnded } from "../events/event-day.ts";
import { SILENT_HOST } from "../outside/messages.ts";
import { seededDay } from "../seed.ts";
import { isCancelled, isDayUnknown } from "../tickets/inventory.ts";
import { dayText, toApiDay, toIso } from "../times.ts";
import { offerTo } from "../venue-operations/offers.ts";
import type { EventRow } from "../world.ts";
import { amend, type Seed, type WorkspaceRow } from "./collection.ts";
import type { ProposalRow } from "./proposals.ts";

/** What the assistant has found for the winter night by this morning. */
export const seedProposals: Seed<Omit<ProposalRow, keyof WorkspaceRow>> = (world) => {
  // Counts from the seeded day of the show: `day(-5)` is five days before it and `day(2)` two days
  // after.
  const day = (days: number) => toApiDay(seededDay(world, "101", days));
  const showDay = dayText(day(0));
  // The `!` relies on the seeded deals including acts 3 to 6. Without one of them, the texts below
  // fail as soon as they read its name.
  const ofAct = (id: string) => dealsOf(world).find(({ actId }) => actId === id)!;
  const [choir, singer, band, dj] = [ofAct("3"), ofAct("4"), ofAct("5"), ofAct("6")];
  // Evidence that points at an act. `isToItsAgent` looks for exactly this `entity_kind`, so an act
  // named by a label alone would escape its check.
  const act = ({ name, actId }: typeof choir) => ({
    label: name,
    entity_kind: "talent_booking",
    entity_id: Number(actId),
  });
  // Spread into a proposal, this sets both the action and the payload. The address is fixed at
  // this point, which is why `isToItsAgent` later compares it with the act's present contact.
  const email = (to: string, subject: string, text: string) => ({
    action: "send_email",
    payload: { to: [to], subject, body_text: `Hello,\n\n${text}\n\nThank you\nLantern Hall` },
  });

  // The place in this list gives each proposal its id and its age, so a new one put in the middle
  // would shift the ids of those after it.
  const found: Partial<ProposalRow>[] = [
    {
      kind: "chase_reply",
      title: `Remind ${singer.agent} to sign ${singer.name}'s contract`,
      summary: "The contract went out nine days ago. She is announced, and nothing is signed yet.",
      impact: "high",
      section: "artists",
      evidence: [act(singer), { label: `${singer.name} contract.pdf` }],
      // Lapses once the contract is no longer just sent, once a reminder has gone out, or when
      // `whyOff` has a reason against it. A contract that can't be found has no status, so that
      // ends it too.
      stillHolds() {
        const contract = contracts(world).find(singer.actId);
        return contract?.status === "sent" && !contract.reminded_at && !whyOff(world, contract);
      },
      // The `!` needs the contract to be there, which `stillHolds` makes sure of when it is asked
      // first. The reminder is recorded on the contract through `amend`, in the name of the user
      // who settles the proposal.
      settle(user) {
        const contract = contracts(world).find(singer.actId)!;
        amend(world, CONTRACT, contract, remindedNow(world, contract, user), user);
      },
      ...email(
        singer.agentEmail,
        `${singer.name}: the contract for Winter Lights`,
        `The contract for ${singer.name} is still waiting for your signature. Could you sign it this week? The show is on ${showDay}.`,
      ),
    },
    {
      kind: "safety_paper",
      title: "Ask the fog machine hire for its safety data sheet",
      summary: "The fire service walks the site on the day of the show and will ask for it.",
      impact: "high",
      section: "documents",
      due_at: toIso(seededDay(world, "101", -3)),
      evidence: [{ label: "Main Hall", entity_kind: "stage", entity_id: 1 }],
      ...email(
        `hire${SILENT_HOST}`,
        "Safety data sheet for the fog machines",
        "We have two of your fog machines booked for Winter Lights. Could you send us the safety data sheet for the fluid?",
      ),
    },
    {
      kind: "missing_tasks",
      title: "Get the loading ramp ready for ice",
      summary: "It will be below zero in the mornings of the load-in, and nobody has a task for the ramp.",
      impact: "medium",
      section: "tasks",
      evidence: [{ label: "Ice on the loading ramp" }],
      action: "create_tasks",
      payload: {
        tasks: [
          { title: "Buy grit for the loading ramp", module: "technical", priority: "high", due_date: day(-5) },
          { title: "Grit the ramp before the load-in", module: "technical", priority: "high", due_date: day(-1) },
          { title: "Put up a light at the ramp", module: "technical", priority: "medium", due_date: day(-2) },
        ],
      },
    },
    {
      kind: "chase_reply",
      title: `Ask ${dj.agent} for an answer to the offer for ${dj.name}`,
      summary: "The offer is open, and two sets depend on it.",
      section: "artists",
      evidence: [act(dj), { label: "Balcony Bar", entity_kind: "stage", entity_id: 3 }],
      // Without an offer the empty object leaves `status` undefined, so the proposal lapses. It
      // also lapses once a reply has been suggested, even if the offer still counts as sent.
      stillHolds() {
        const { status, reply_suggestion } = offerTo(world, dj.actId) ?? {};
        return status === "sent" && !reply_suggestion;
      },
      ...email(
        dj.agentEmail,
        `${dj.name} at Winter Lights`,
        `Have you had time to look at our offer for ${dj.name}? We would like to print the running order this week.`,
      ),
    },
    {
      kind: "chase_reply",
      title: `Ask ${band.agent} for ${band.name}'s arrival time`,
      summary: "The others have sent theirs. The load-in plan needs it.",
      section: "travel",
      evidence: [act(band)],
      // Holds until some section of the band's advance has an arrival filled in. With no advance
      // at all `some` finds nothing, so the question still stands.
      stillHolds: () =>
        !advances(world)
          .all(({ talent_booking_id }) => talent_booking_id === Number(band.actId))
          .some(({ sections }) => sections.some(({ fields }) => fields.arrival)),
      ...email(
        band.agentEmail,
        `When does ${band.name} arrive?`,
        `When will ${band.name} be at the stage door, and with how many vehicles?`,
      ),
    },
    {
      kind: "late_payment",
      title: `Tell ${choir.agent} when ${choir.name} gets its deposit`,
      summary: "It was due a month before the show.",
      section: "budget",
      is_financial: true,
      evidence: [act(choir), { label: `${choir.name} deposit invoice.pdf` }],
      // The deposit is looked up under the act's own id, and the proposal ends once it is paid.
      stillHolds: () => !isPaid(world, { eventId: "101", payable_kind: "deposit", payable_id: Number(choir.actId) }),
      ...email(
        choir.agentEmail,
        `${choir.name}: your deposit`,
        `The deposit for ${choir.name} is late, and we are sorry. We pay it this week.`,
      ),
    },
  ];
  // Kept apart from `found` because `isForLater` recognises it by identity. It is the one proposal
  // that outlives the end of the show.
  const afterwards: Partial<ProposalRow> = {
    kind: "missing_tasks",
    title: "Thank the crew and return what was hired",
    summary: "The plan ends with the last act. At your last three events these were done late.",
    impact: "low",
    section: "tasks",
    action: "create_tasks",
    payload: {
      tasks: [
        { title: "Return the hired heaters", module: "technical", due_date: day(2) },
        { title: "Send the crew their thanks and the photos", due_date: day(3) },
      ],
    },
  };
  // The first ten characters of the start are its date, so moving the show by an hour on the same
  // day leaves the proposals standing.
  const dayOf = (event?: EventRow) => event?.startDate?.slice(0, 10);
  // Worked out once, when the proposals are made. `isShowAsFound` compares it with the event's
  // present day, since the texts already name the old one.
  const foundFor = dayOf(world.events.find("101"));
  // They speak of the show and its day.
  const isShowAsFound = () => {
    // Fetched anew on each call, so a moved, cancelled or deleted show is noticed. `!!event` is
    // needed because two missing days would otherwise count as equal.
    const event = world.events.find("101");
    return dayOf(event) === foundFor && !!event && !isCancelled(event) && !isDayUnknown(event);
  };
  /** Somebody else may speak for an act by now. */
  const isToItsAgent = ({ action, payload = {}, evidence = [] }: Partial<ProposalRow>) =>
    action !== "send_email" ||
    evidence.every(({ entity_kind, entity_id }) => {
      // Evidence of another kind, or an act without a contact address, gives nothing to compare
      // and passes. If the act's contact has changed since, the old address in `to` no longer
      // matches and the proposal lapses, so the email doesn't go to a former agent.
      const agent = entity_kind === "talent_booking" && artists(world).find(entity_id)?.primary_contact_email;
      return !agent || (payload.to as string[]).includes(agent);
    });
  // Compares the object itself, so it must be given the original and not a spread copy. The other
  // proposals lapse when the event has ended.
  const isForLater = (proposal: Partial<ProposalRow>) =>
    proposal === afterwards || !hasEnded(world, world.events.find("101")!);
  // The first proposal gets id "1" and is two hours older than the world's start; the seventh and
  // last gets "7" and is eight hours older.
  return [...found, afterwards].map((proposal, place) => ({
    id: String(place + 1),
    eventId: "101",
    created_at: toIso(+world.startedAt - (place + 2) * HOUR),
    ...proposal,
    // Comes after the spread so that it replaces the proposal's own `stillHolds`, which it still
    // calls through the untouched original. The show is checked first because `isForLater` takes
    // it for granted that the event exists. A proposal without a test of its own holds as long as
    // the common ones do.
    stillHolds: () =>
      isShowAsFound() && isForLater(proposal) && isToItsAgent(proposal) && (proposal.stillHolds?.() ?? true),
  }));
};

// What ticket holders do on their own pages: meet each other, ask questions and vote.
import type { Context } from "hono";
import { html } from "hono/html";
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { newToken } from "../../auth/one-time.ts";
import { clockAt } from "../../events/event-rules.ts";
import { nameOf } from "../../names.ts";
import { addOutsidePage, outsidePage, readForm } from "../../outside/frame.ts";
import { isLive } from "../../sales/figures.ts";
import { findItem, salesOf } from "../../sales/ledger.ts";
import { fromApiTime } from "../../times.ts";
import { enter } from "../../workspace/collection.ts";
import { exhibitors } from "../exhibitors.ts";
import {
  answerMeeting,
  attendeeProfiles,
  bookMeeting,
  meetings,
  meetingTimes,
  movesOn,
  networkingSettings,
  networkingSettingsOf,
  offeredTimes,
  peopleAt,
  personOf,
  profileFields,
  profileOf,
  takesMeetings,
  timesOfExhibitor,
  type MeetingMove,
  type TimeRow,
} from "../networking.ts";
import { QUESTIONS_PATH, showPoll } from "./qa-routes.ts";
import { ask, ofBoard, qaBoards, qaPolls, qaQuestions, voteFor, votePoll } from "./qa.ts";

/**
 * The prefix of the pages and of the redirects. The fixed join path has two parts after it, so it
 * can't be taken for a profile's id, which is one part.
 */
const PATH = "/_outside/networking";

/** What became of the form that was sent: the server's own words where it was refused. */
async function outcomeOf(c: Context, act: (sent: Record<string, string | undefined>) => string | void) {
  // A page that is only being looked at has no outcome, and so shows no card.
  if (c.req.method !== "POST") return undefined;
  try {
    // The act isn't awaited, so it has to finish its writes before it returns. The callers read
    // their tables after this, which is why the page already shows what the form changed.
    const said = act(await readForm(c));
    return html`<p role="status" class="card good">${said || "Done."}</p>`;
  } catch (refusal) {
    // Only a Refusal is meant to be read by the sender. Any other error goes on to the app instead
    // of being shown as an answer.
    if (!(refusal instanceof Refusal)) throw refusal;
    return html`<p role="alert" class="card bad">${refusal.message}</p>`;
  }
}

export function addHolderPages(api: Api): void {
  const { app, world } = api;

  const about = "Join an event's directory, and meet people and exhibitors there.";
  addOutsidePage(api, { name: "networking", title: "Networking", about }, () =>
    networkingSettings(world)
      .all(({ directory_open }) => directory_open)
      .map(({ eventId }) => {
        const joined = peopleAt(world, eventId);
        const tickets = salesOf(world, eventId).orders.flatMap((order) => order.tickets.filter(isLive));
        // Offers at most four live tickets whose holders haven't joined, so a large event doesn't
        // fill the page with links.
        const others = tickets.filter(({ id }) => !joined.some(({ ticket_id }) => ticket_id === id)).slice(0, 4);
        return html`<article>
          <h2>${world.events.find(eventId)!.displayName}</h2>
          ${joined.map(({ id, name }) => html`<p><a href="${PATH}/${id}">${name}</a></p>`)}
          ${others.map(({ id, holder }) => html`<p><a href="${PATH}/join/${id}">${nameOf(holder)}</a> could join</p>`)}
        </article>`;
      }),
  );

  app.get(`${PATH}/join/:ticket`, (c) => {
    const ticket = findItem(world, c.req.param("ticket"));
    // A ticket knows its order but is not asked for its event, so the event is found by looking
    // for that order among the sales of each event with an open directory. A closed directory
    // leads back to the list.
    const eventId = networkingSettings(world)
      .all(({ directory_open }) => directory_open)
      .find((row) => salesOf(world, row.eventId).orders.some(({ id }) => id === ticket?.orderId))?.eventId;
    if (!ticket || !eventId) return c.redirect(PATH);
    // Following the link is what joins the directory. A ticket that is already among the event's
    // people keeps its profile, so opening the link twice doesn't enter a second one.
    const known = peopleAt(world, eventId).find(({ ticket_id }) => ticket_id === ticket.id);
    const fresh = { ...profileFields, interests: ["New bands"], ticket_id: ticket.id, name: nameOf(ticket.holder) };
    const profile = known ?? enter(world, "attendee_profile", attendeeProfiles, { ...fresh, eventId });
    return c.redirect(`${PATH}/${profile.id}`);
  });

  app.on(["GET", "POST"], `${PATH}/:id`, async (c: Context) => {
    const me = profileOf(world, c.req.param("id") ?? null);
    if (!me) return c.redirect(PATH);
    const { eventId } = me;
    const event = world.events.find(eventId)!;
    // Two kinds of form arrive here: one names a meeting and a move, the other says whom to meet
    // and when. The first is handled only if this person is the one who was asked.
    const outcome = await outcomeOf(c, ({ with: other = "", time, message, meeting, move }) => {
      const row = meeting && meetings(world).find(meeting);
      if (row && row.to_id === Number(me.id)) return answerMeeting(world, row, move as MeetingMove, Number(time));
      // The form's key carries both kind and id: "exhibitor-7" asks the exhibitor with id 7, and
      // "person-12" asks the person with id 12.
      const [kind, id] = other.split("-");
      const asked = kind === "exhibitor" ? { exhibitor_id: Number(id) } : { to_id: Number(id) };
      bookMeeting(world, me, { ...asked, message: message || null, offered_time_ids: [Number(time)] });
      return "They have been asked.";
    });
    // Times are kept in the API's form and shown by the event's own clock. Sixteen characters
    // reach as far as the minutes, as in "2027-01-20 14:00".
    const write = ({ starts_at }: Pick<TimeRow, "starts_at">) =>
      clockAt(event, new Date(fromApiTime(starts_at))).slice(0, 16);
    const form = (key: string, name: string, times: TimeRow[]) =>
      html`<form method="post">
        <h2>${name}</h2>
        <input type="hidden" name="with" value="${key}" />
        <select name="time" aria-label="Time">
          ${times.map((time) => html`<option value="${time.id}">${write(time)}</option>`)}
        </select>
        <p><input name="message" placeholder="A message" aria-label="A message" /></p>
        <button>Ask to meet</button>
      </form>`;
    // Times without an exhibitor are common to the event and are offered for meeting people.
    // Stands get their choices from timesOfExhibitor instead.
    const common = meetingTimes(world).all((time) => time.eventId === eventId && time.exhibitor_id === null);
    // Closing requests takes away the forms for meeting people, while the stands and the meetings
    // already made stay on the page.
    const people = networkingSettingsOf(world, eventId).requests_open
      ? peopleAt(world, eventId).filter(({ id }) => id !== me.id)
      : [];
    const stands = exhibitors(world).all((each) => each.eventId === eventId && takesMeetings(world, each));
    // Row ids are text, while meetings refer to people by number, so the id has to be converted
    // before it is compared.
    const own = meetings(world).all(({ from_id, to_id }) => [from_id, to_id].includes(Number(me.id)));
    return c.html(
      outsidePage(me.name, [
        outcome,
        own.map((meeting) => {
          const isAsked = meeting.to_id === Number(me.id);
          // A stand's name comes first. Otherwise it is the person on the other side: the sender
          // if this person was asked, or else the one they asked. The heading has words of its own
          // for when neither is found.
          const other =
            exhibitors(world).find(meeting.exhibitor_id ?? "")?.company_name ??
            personOf(world, isAsked ? meeting.from_id : meeting.to_id)?.name;
          return html`<form method="post">
            <h2>${other ?? "Somebody who has left"}: ${meeting.status}</h2>
            <input type="hidden" name="meeting" value="${meeting.id}" />
            <select name="time" aria-label="Time">
              ${offeredTimes(world, meeting).map((time) => html`<option value="${time.slot_id}">${write(time)}</option>`)}
            </select>
            ${isAsked && movesOn(world, meeting).map((move) => html`<p><button name="move" value="${move}">${move}</button></p>`)}
          </form>`;
        }),
        stands.map(({ id, company_name }) =>
          form(`exhibitor-${id}`, company_name, timesOfExhibitor(world, eventId, id)),
        ),
        people.map(({ id, name }) => form(`person-${id}`, name, common)),
      ]),
    );
  });

  addOutsidePage(
    api,
    { name: "questions", title: "Live Q&A", about: "Ask questions during a session, and vote." },
    () =>
      qaBoards(world)
        .all()
        .map(
          ({ key, title, status }) =>
            html`<p class="card"><a href="${QUESTIONS_PATH}/${key}">${title}</a>: ${status}</p>`,
        ),
  );
  app.on(["GET", "POST"], `${QUESTIONS_PATH}/:key`, async (c: Context) => {
    const [board] = qaBoards(world).all(({ key }) => key === c.req.param("key"));
    if (!board) return c.redirect(QUESTIONS_PATH);
    // Tells one phone from another.
    const voter = c.req.query("me");
    // The forms have no action, so they post back to the same address, with its token. That keeps
    // one voter the same from vote to vote.
    if (!voter) return c.redirect(`${c.req.path}?me=${newToken()}`);
    const outcome = await outcomeOf(c, ({ text = "", name, question, poll, option }) => {
      // Looking only among this board's rows keeps an id from another board from being voted on
      // here. A question is tried first, then a poll, and otherwise the text is asked as a new
      // question.
      const [asked] = ofBoard(qaQuestions(world).all(), board).filter(({ id }) => id === question);
      const [running] = ofBoard(qaPolls(world).all(), board).filter(({ id }) => id === poll);
      if (asked) voteFor(world, board, asked, voter);
      else if (running) votePoll(world, running, voter, Number(option));
      else ask(world, board, text, name || null);
    });
    const shown = ofBoard(qaQuestions(world).all(), board).filter(({ status }) => status === "shown");
    // Polls that have ended stay visible with their counts, but their buttons are disabled. Drafts
    // are left out until the team starts them.
    const polls = ofBoard(qaPolls(world).all(), board).filter(({ status }) => status !== "draft");
    return c.html(
      outsidePage(board.title, [
        outcome,
        board.status !== "open" && html`<p class="card">It takes no questions now.</p>`,
        polls.map((poll) => {
          // The shown poll has its votes counted for each option. The hidden field takes the id
          // from the row itself, since that is the text the look-up above compares with.
          const { question, options, status } = showPoll(poll);
          return html`<form method="post">
            <h2>${question}</h2>
            <input type="hidden" name="poll" value="${poll.id}" />
            ${options.map(
              ({ id, text, votes }) =>
                html`<p>
                  <button class="quiet" name="option" value="${id}" ${status === "open" ? "" : "disabled"}>
                    ${text}: ${votes}
                  </button>
                </p>`,
            )}
          </form>`;
        }),
        html`<form method="post">
          <p><input name="text" required placeholder="Your question" aria-label="Your question" /></p>
          <p><input name="name" placeholder="Your name, if you like" aria-label="Your name" /></p>
          <button>Ask</button>
        </form>`,
        shown
          .toSorted((one, other) => other.voters.length - one.voters.length)
          .map(
            ({ id, text, voters }) =>
              html`<form method="post">
                <p>${text}</p>
                <button class="quiet" name="question" value="${id}">${voters.length} would like to know</button>
              </form>`,
          ),
      ]),
    );
  });
}

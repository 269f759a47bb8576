/*
 * Lets an outside reviewer read an event's open applications in slices and score them. The link
 * decides what is seen: its eventId picks the applications and settings, its subjectId the
 * reviewer's own scores. Both routes show an application through the same function, so hidden
 * names stay hidden in the answer to a score too.
 */
import { readAttributes, Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import {
  applicationReviewers,
  applicationReviews,
  applications,
  isOpen,
  reviewSettings,
  scoreApplication,
  type ApplicationRow,
} from "../site/applications.ts";
import { ACT_QUESTIONS } from "../site/programme/apply.ts";
import { toIso } from "../times.ts";
import { headerOfLink, makeDemoLinks, openLink, type LinkRow } from "./links.ts";

const SLICE = 12;

/** The link of an outside expert; its subject is the reviewer. */
export function addReviewLink({ app, world }: Api): void {
  makeDemoLinks(world, { kind: "review", eventId: "101", subjectId: "1", person: "Maeve Corrigan" });

  const openOnes = ({ eventId }: LinkRow) => applications(world).all((row) => row.eventId === eventId && isOpen(row));
  // Scores are found by application and reviewer together, such as "7/1", so the reviewer sees
  // only their own.
  const scoreOf = ({ subjectId }: LinkRow, { id }: ApplicationRow) =>
    applicationReviews(world).find(`${id}/${subjectId}`);
  const settingsOf = ({ eventId }: LinkRow) => reviewSettings(world).all((row) => row.eventId === eventId)[0];

  function show(link: LinkRow, row: ApplicationRow) {
    const own = scoreOf(link, row);
    // Without a settings row for the event, names are shown.
    const isNameless = !!settingsOf(link)?.hide_names;
    // An act's title is its name.
    const isNamelessAct = isNameless && row.kind === "act";
    return {
      id: Number(row.id),
      kind: row.kind,
      title: isNamelessAct ? "" : row.title,
      person: isNameless ? null : { name: row.speaker_name },
      summary: row.abstract,
      format: row.kind === "act" ? null : row.kind,
      level: row.level,
      duration_minutes: row.requested_duration_minutes,
      answers: row.answers.filter(({ question }) => !isNamelessAct || question !== ACT_QUESTIONS.members),
      links: isNameless ? [] : Object.values(row.speaker_links),
      mine: own ? { score: own.score, comment: own.comment } : null,
    };
  }
  // Both numbers cover open applications only, so one that closes drops out of the scored ones as
  // well.
  const countsOf = (link: LinkRow) => ({
    scored: openOnes(link).filter((row) => scoreOf(link, row)).length,
    open: openOnes(link).length,
  });

  app.get("/api/links/review/:token", (c) => {
    const link = openLink(c, "review");
    const after = Number(c.req.query("after") ?? 0);
    // Goes on after an id and not a position, so applications that close in between don't shift
    // the next slice. With open ids 1 to 15, the first answer ends at 12 and gives it as
    // next_after; the second has 13 to 15 and gives null. This needs the rows in rising order of
    // id.
    const rest = openOnes(link).filter(({ id }) => Number(id) > after);
    const slice = rest.slice(0, SLICE);
    const data = {
      ...headerOfLink(world, link),
      reviewer: { first_name: applicationReviewers(world).find(link.subjectId)?.name.split(" ")[0] },
      guide: settingsOf(link)?.guide,
      counts: countsOf(link),
      expires_at: link.endsAt && toIso(link.endsAt),
      applications: slice.map((row) => show(link, row)),
      next_after: rest.length > SLICE ? slice.at(-1)!.id : null,
    };
    return c.json({ data });
  });

  app.post("/api/links/review/:token/applications/:id/score", async (c) => {
    const link = openLink(c, "review");
    const sent = await readAttributes<{ score: number; comment?: string | null }>(c);
    const row = applications(world).find(c.req.param("id"));
    // An unknown id and an application to another event are answered alike.
    if (row?.eventId !== link.eventId) throw new Refusal(404, "This application doesn't exist any more");
    const by = { reviewerId: link.subjectId, name: link.person, via: "link" };
    oncePerRequestKey(c, world, () => scoreApplication(world, row, by, sent), sent);
    // Read after the score is stored, so the answer already holds it and the new counts.
    return c.json({ data: { application: show(link, row), counts: countsOf(link) } });
  });
}

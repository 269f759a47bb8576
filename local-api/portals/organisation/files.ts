// What the event team asks an outside team to send, such as its insurance.
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { fileIn } from "../../artists/document-files.ts";
import { askedOf, changeTarget, nameOfTeam, statusOf, takeFile } from "../../artists/requests/file-requests.ts";
import type { OrganisationRow } from "../../people/organisations.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import type { World } from "../../world.ts";
import { changeOrganisation, ORGANISATION_PAGE, type OrganisationSection } from "./opened.ts";

export const filesSection: OrganisationSection = {
  key: "files",
  // Each entry pairs a request with this organisation's own part in it: title and cover come from
  // the row, while status, due date, reason and files come from the target.
  dataOf(world, organisation) {
    const requests = askedOf(world, organisation).map(({ row, target }) => ({
      id: Number(row.id),
      title: row.title,
      details: row.details,
      minimum_cover: row.minimum_cover,
      currency: row.currency,
      status: statusOf(world, target),
      due_at: target.due_at,
      reason: target.reason,
      files: target.files.map(({ document_id, name }) => ({ document_id, name })),
    }));
    // Without any request the section is left off the page.
    return requests.length ? { requests } : undefined;
  },
};

/** The event team sees once that a request has been looked at. */
export function noteOpened(world: World, organisation: OrganisationRow, contact: string): void {
  // One request can be put to several teams and has one history, so the team's name is compared
  // too. That one team has opened it doesn't mark it as opened for another.
  for (const { row, target } of askedOf(world, organisation)) {
    const team = nameOfTeam(world, target);
    const isKnown = row.history.some(({ kind, organisation_name }) => kind === "opened" && organisation_name === team);
    // The empty object means that no field of the target changes; the call is made for the
    // "opened" entry, with the person of the link as its contact.
    if (!isKnown) changeTarget(world, row, target, {}, "opened", { contact });
  }
}

export function addFileActs({ app, world }: Api): void {
  app.post(`${ORGANISATION_PAGE}/files/:request`, async (c) => {
    const { link, organisation } = changeOrganisation(c);
    // Searched only among what this organisation is asked for, so the id of another team's request
    // answers 404.
    const asked = askedOf(world, organisation).find(({ row }) => row.id === c.req.param("request"));
    if (!asked) throw new Refusal(404, "This isn't asked for any more");
    const file = await fileIn(c);
    const { expires_on } = await c.req.parseBody();
    // A missing or empty date becomes null.
    const sent = { file, expires_on: String(expires_on || "") || null };
    const take = () => takeFile(world, asked.row, asked.target, sent, { contact: link.person });
    // The name and size stand for the file in the content that belongs to a key. The same key with
    // cover.pdf of 1000 bytes and then of 2000 counts as other content. The wait keeps the 201
    // back until the file has been taken.
    await oncePerRequestKey(c, world, take, { ...sent, file: [file.name, file.size] });
    return c.json({ data: {} }, 201);
  });
}

// An outside team may also be an exhibitor or a supplier of its event, each in a list of its own.
import { HIRE_SUPPLIER, hireSuppliers } from "../../artists/hire/records.ts";
import { exhibitors } from "../../site/exhibitors.ts";
import type { Table } from "../../table.ts";
import { whenChanged } from "../../workspace/changes.ts";
import { amend, enter, type WorkspaceRow } from "../../workspace/collection.ts";
import type { UserRow, World } from "../../world.ts";
import { organisationFields, organisations, type OrganisationRow } from "../organisations.ts";

type Row = WorkspaceRow & Record<string, unknown>;

/** What each list calls the company and whom one reaches there. */
const LISTS = [
  { kind: "organisation", table: organisations, name: "name", contact: "contact_name", email: "contact_email" },
  { kind: "exhibitor", table: exhibitors, name: "company_name", contact: "contact_name", email: "contact_email" },
  { kind: HIRE_SUPPLIER, table: hireSuppliers, name: "name", email: "email" },
];
const FACTS = ["name", "contact", "email"] as const;

const teamOf = (kind: string, { id, organisation_id }: Row) => (kind === "organisation" ? Number(id) : organisation_id);

/** What is corrected in one list is corrected in the others that said the same, so that nobody writes to who has left. */
for (const { kind, ...own } of LISTS)
  whenChanged<Row>(kind, (world, { before, after }, user) => {
    const team = before && after && teamOf(kind, after);
    if (!team) return;
    for (const { kind: otherKind, table, ...other } of LISTS)
      for (const row of (table as unknown as Table<Row>)(world).all((each) => teamOf(otherKind, each) === team)) {
        const news = FACTS.flatMap((fact) => {
          const [was, is] = [before, after].map((each) => each[own[fact] ?? ""]);
          const theirs = other[fact];
          return theirs && was && is && was !== is && row[theirs] === was ? [[theirs, is]] : [];
        });
        if (news.length) amend<Row>(world, otherKind, row, Object.fromEntries(news), user);
      }
  });

/** The outside team that a row of another list already is. The page of an archived one takes no answers. */
export function knownTeamOf(world: World, { organisation_id }: { organisation_id: number | null }) {
  const team = organisations(world).find(organisation_id ?? undefined);
  return team?.archived ? undefined : team;
}

type Company = Pick<OrganisationRow, "eventId" | "name" | "kind" | "contact_email"> & Partial<OrganisationRow>;

/** A company that needs a page of its own has one already if it is an outside team. Else it becomes one. */
export function teamOfCompany(world: World, company: Company, user: UserRow): OrganisationRow {
  const [name, email] = [company.name, company.contact_email].map((text) => text?.trim().toLowerCase());
  const known = organisations(world).all(
    ({ eventId, archived, ...team }) =>
      eventId === company.eventId &&
      !archived &&
      team.name.trim().toLowerCase() === name &&
      (!email || !team.contact_email || team.contact_email.toLowerCase() === email),
  )[0];
  return known ?? enter(world, "organisation", organisations, { ...organisationFields, ...company }, user);
}

// What somebody sees who opens their link to a pack.
import { Refusal } from "../../answers.ts";
import { departmentMembers, departments } from "../../people/departments.ts";
import { daySheetOf, type SheetScope } from "../../people/show-day/day-sheet.ts";
import { actStayOf } from "../../people/show-day/whole-stay.ts";
import { headerWithPlace, type LinkRow } from "../../portals/links.ts";
import { isDayUnknown } from "../../tickets/inventory.ts";
import { toApiTime } from "../../times.ts";
import type { World } from "../../world.ts";
import { isAboutAct } from "../artists.ts";
import { contracts, isSignedByBoth, signedCopyOf } from "../contracts.ts";
import { documentFilings, documents, filingOf, isCurrent, isFinancial } from "../documents.ts";
import { showsOf } from "../programme.ts";
import { stages } from "../stages.ts";
import { packPeople } from "./pack-people.ts";
import { packLinks } from "./pack-sends.ts";
import { documentPacks, type PackPart, type PackRow } from "./packs.ts";

/** The field by which a contract names its other party, by whom a pack is for. */
const PARTY = {
  performers: "talent_booking_id",
  traders: "sales_vendor_id",
  suppliers: "organisation_id",
} as const;

/** Nothing for what the team has archived or keeps to itself. */
function fileOf(world: World, documentId?: number | null) {
  const row = documents(world).find(documentId ?? 0);
  if (!row || filingOf(world, Number(row.id))?.archived || isFinancial(world, Number(row.id))) return null;
  const { id, title, original_filename: filename, size_bytes } = row;
  return { key: id, title, filename, size_bytes };
}

/** The kind and the id of whom a link was made for. */
function personOf(world: World, link: LinkRow, { eventId, audience }: PackRow): string[] {
  const [made] = packLinks(world).all(({ key }) => key === link.id);
  const ref = made?.ref ?? packPeople(world, eventId, audience).find(({ name }) => name === link.person)?.ref;
  return ref?.split("-") ?? [];
}

/** Whose day sheet a part holds for one person; nobody's for a member of the crew who is in no team. */
function sheetOwnerOf(world: World, part: PackPart, [audience, personId]: string[]): Omit<SheetScope, "day"> | null {
  if (part.sheet_scope !== "theirs")
    return { kind: part.sheet_scope === "stage" ? "stage" : "department", id: Number(part.scope_id) };
  if (audience === "performers") return { kind: "performer", id: Number(personId) };
  const [member] = departmentMembers(world).all(
    ({ person_kind, person_id }) => person_kind === "crew" && String(person_id) === personId,
  );
  return member ? { kind: "department", id: member.department_id } : null;
}

/** What a part holds for one person, by its kind. */
interface PartContent {
  body?: string;
  file?: ReturnType<typeof fileOf>;
  files?: NonNullable<ReturnType<typeof fileOf>>[];
  sheet_name?: string | null;
  days?: string[];
  contracts?: { title: string; status: string; sent_at: string | null; signed_copy: string | null }[];
}

/** The pack as it is for the person whom the link was made for. */
export function packPageOf(world: World, link: LinkRow) {
  const pack = documentPacks(world).find(link.subjectId);
  if (!pack) throw new Refusal(404, "This pack doesn't exist any more");
  const { eventId, name, intro } = pack;
  const person = personOf(world, link, pack);
  const [audience = "", personId] = person;

  function contentOf(part: PackPart): PartContent {
    switch (part.kind) {
      case "file":
        return { file: fileOf(world, part.document_id) };
      case "day_sheet": {
        const owners = part.sheet_scope === "stage" ? stages : departments;
        const shows = showsOf(world, eventId).map(({ date }) => date);
        const dates = part.day_date ? [part.day_date] : shows.toSorted();
        const isPlanned = !isDayUnknown(world.events.find(eventId)!) && sheetOwnerOf(world, part, person);
        const days = isPlanned ? dates : [];
        return { sheet_name: owners(world).find(part.scope_id ?? 0)?.name ?? null, days };
      }
      case "contract": {
        const party = PARTY[audience as keyof typeof PARTY];
        const known = packPeople(world, eventId, audience).find(({ ref }) => ref === person.join("-"));
        // It tells the fee: whoever takes over a booking doesn't see what was agreed with somebody else.
        const own = contracts(world).all(
          (row) =>
            row.eventId === eventId &&
            row.status !== "draft" &&
            String(row[party]) === personId &&
            (row.counterparty_name === link.person || row.counterparty_email === known?.email),
        );
        return {
          contracts: own.map((row) => ({
            title: row.title,
            status: row.status,
            sent_at: row.sent_at,
            signed_copy: isSignedByBoth(row) ? `contract-${row.id}` : null,
          })),
        };
      }
      case "rider": {
        const filings = documentFilings(world).all(
          (row) => isAboutAct(row.subject_kind) && row.subject_ref === personId && isCurrent(world, row),
        );
        const riders = filings.filter(
          ({ document_id }) => documents(world).find(document_id)?.ai_document_type === "rider",
        );
        return { files: riders.flatMap(({ document_id }) => fileOf(world, document_id) ?? []) };
      }
      default:
        return { body: part.body ?? "" };
    }
  }

  return {
    ...headerWithPlace(world, link),
    pack: { name, intro },
    person: { name: link.person },
    expires_at: link.endsAt && toApiTime(link.endsAt),
    items: pack.items.map((part, index) => ({
      id: index + 1,
      kind: part.kind,
      title: part.title || null,
      ...contentOf(part),
    })),
  };
}

/** The day sheet in one of a pack's parts. Nobody has said that it may tell phone numbers, so it tells none. */
export function packSheetOf(world: World, link: LinkRow, itemId: number, day: string) {
  const pack = documentPacks(world).find(link.subjectId);
  const part = pack?.items[itemId - 1];
  const owner = part?.kind === "day_sheet" && sheetOwnerOf(world, part, personOf(world, link, pack!));
  if (!owner) throw new Refusal(404, "There is no day sheet here");
  return {
    ...daySheetOf(world, world.events.find(link.eventId)!, { ...owner, day }, false),
    ...(owner.kind === "performer" && { stay: actStayOf(world, owner.id, false) }),
  };
}

/** A file that stands in somebody's pack, or where it is kept. */
export function packFileOf(world: World, link: LinkRow, key: string): File | string {
  const keys = packPageOf(world, link).items.flatMap(({ file, files = [], contracts: own = [] }) => [
    ...[file, ...files].map((each) => each?.key),
    ...own.map(({ signed_copy }) => signed_copy),
  ]);
  const isHere = keys.includes(key);
  const contract = isHere && contracts(world).find(key.split("contract-")[1]);
  if (contract) return new File([signedCopyOf(world, contract)], `${contract.title}.html`, { type: "text/html" });
  const address = isHere && documents(world).find(key)?.download_url;
  if (!address) throw new Refusal(404, "This file isn't in the pack");
  return address;
}

// Sets of sections that a team keeps, to use them for other acts.
import { Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { DAY } from "../clock.ts";
import { toApiDay } from "../times.ts";
import { addCollection, noText, workspaceTable } from "../workspace/collection.ts";
import type { UserRow, World } from "../world.ts";
import { change, refusal } from "./advance-writes.ts";
import { newSection, nextId, performanceOf, type AdvanceRow, type AdvanceSection } from "./advances.ts";

interface SetSection {
  section_key: string;
  label: string;
  /** How long before the show everything is due. */
  due_days: number | null;
}

/**
 * The starting values double as the type of a row, so the empty list needs its cast: without it,
 * TemplateRow would not know what a section holds.
 */
const templateFields = { name: "", acts_like: noText, sections: [] as SetSection[] };
type TemplateRow = typeof templateFields;

const setOf = (days: number, ...keys: string[]): SetSection[] =>
  keys.map((section_key) => ({ section_key, label: "", due_days: days }));

const advanceTemplates = workspaceTable(templateFields, () => [
  {
    id: "1",
    eventId: "101",
    name: "Local act",
    acts_like: "acts who come without a crew",
    sections: setOf(7, "travel_party", "schedule", "technical", "guest_list", "payment"),
  },
]);

/**
 * The tests are joined with ||, so the first that fails names the refusal. The limits are
 * inclusive: 40 sections and 365 days pass, 41 and 366 don't. A due_days of null passes as no
 * date, while undefined or NaN fails the comparison and is refused.
 */
function check({ name, acts_like, sections }: TemplateRow): void {
  const wrong =
    (!name.trim() && "template_name_required") ||
    ((acts_like?.length ?? 0) > 200 && "acts_like_too_long") ||
    (!sections.length && "sections_required") ||
    (sections.length > 40 && "too_many_sections") ||
    (sections.some(({ due_days: days }) => days !== null && !(days >= 0 && days <= 365)) && "invalid_due_days");
  if (wrong) throw refusal(wrong);
}

export const addAdvanceTemplateRoutes = (api: Api) =>
  addCollection(api, {
    path: "advance-templates",
    kind: "advance_template",
    table: advanceTemplates,
    only: ["list", "create", "remove"],
    fields: templateFields,
    check(row, { others }) {
      if (others.length >= 100) throw refusal("too_many_templates");
      // A method in this short form doesn't bind its own name, so this reaches the function above
      // rather than calling itself.
      check(row);
      return {};
    },
  });

/** What using a set would do, and then does unless it is only a preview. */
export function applyTemplate(world: World, row: AdvanceRow, templateId: unknown, isPreview: boolean, user: UserRow) {
  const template = advanceTemplates(world).find(String(templateId));
  // A set that is gone and a set of another event get the same answer.
  if (template?.eventId !== row.eventId) throw new Refusal(404, "This set was removed", { code: "template_not_found" });
  const wanted = (section: AdvanceSection) =>
    template.sections.find(
      ({ section_key, label }) => section_key === section.section_key || (!!label && label === section.label),
    );
  // A value whose name is still in orin_fields doesn't count as an answer, so a section holding
  // nothing else can be skipped.
  const hasAnswers = ({ fields, orin_fields }: AdvanceSection) =>
    Object.entries(fields).some(([name, value]) => value && !(name in orin_fields));
  const isDropped = (section: AdvanceSection) => !section.skipped && !wanted(section);
  // The lists hold the very objects of the template and the row, because the comparison in add and
  // the includes below go by identity. Copies in their place would match nothing.
  const preview = {
    add: template.sections.filter((each) => !row.sections.some((section) => wanted(section) === each)),
    skip: row.sections.filter((section) => isDropped(section) && !hasAnswers(section)),
    restore: row.sections.filter((section) => section.skipped && wanted(section)),
    keep_with_answers: row.sections.filter((section) => isDropped(section) && hasAnswers(section)),
  };
  if (!isPreview) {
    const show = Date.parse(performanceOf(world, row).slice(0, 10));
    // Null when the set gives no days or the show has no readable date, and an existing section
    // then keeps the date it had. Zero counts as a value: it makes the show's own day the due
    // date.
    const dueOf = (days: number | null | undefined) => (days == null || !show ? null : toApiDay(show - days * DAY));
    // Taken once and counted up by place: from 8, three new sections get 8, 9 and 10.
    const first = nextId(row.sections);
    const sections = row.sections.map((section) => ({
      ...section,
      version: section.version + 1,
      skipped: preview.skip.includes(section) || (section.skipped && !preview.restore.includes(section)),
      due_date: dueOf(wanted(section)?.due_days) ?? section.due_date,
    }));
    const added = preview.add.map(({ label, due_days }, place) =>
      newSection(first + place, { label, due_date: dueOf(due_days) }),
    );
    change(world, row, user, { sections: [...sections, ...added] }, { kind: "template_applied" });
  }
  const { name } = template;
  return { ...preview, template: { id: Number(template.id), name } };
}

/*
 * Turns an advance into a printable sheet in two steps: `buildPerformerSheet` produces plain
 * groups of labelled values, and `PerformerSheetPage` lays them out. All wording comes in through
 * the labels, so the first step can be tested without translations or rendering. `ADVANCE_FIELDS`
 * decides the order of the usual sections and of the rows within them.
 */
import { ADVANCE_FIELDS } from "../advance-fields";

interface PrintedAdvance {
  performerName: string;
  sections: { sectionKey: string; label: string; fields: Record<string, string | undefined> }[];
  collaborators: { role: string; name: string; phone: string | null; email: string | null }[];
}

interface SheetLabels {
  title: (performerName: string) => string;
  subtitle: string;
  section: (sectionKey: string, label: string) => string;
  field: (sectionKey: string, fieldKey: string) => string;
  contact: (role: string) => string;
  contactsHeading: string;
}

interface PerformerSheet {
  title: string;
  subtitle: string;
  groups: { heading: string; rows: { label: string; value: string }[] }[];
}

/** What was agreed with one act's team, without what is still blank. The team's own sections come last. */
export function buildPerformerSheet(advance: PrintedAdvance, labels: SheetLabels): PerformerSheet {
  const usual = Object.keys(ADVANCE_FIELDS);
  // A section counts as the team's own when its key isn't in `ADVANCE_FIELDS`. Its rows then
  // follow the keys of its own `fields`, whereas a usual section prints only the fields listed for
  // it.
  const isOwn = ({ sectionKey }: { sectionKey: string }) => !usual.includes(sectionKey);
  // Goes through the known keys rather than the advance's sections, so the input order doesn't
  // matter for them. A key without a section adds nothing, and the own sections keep the order
  // they came in.
  const groups = [
    ...usual.flatMap((key) => advance.sections.find(({ sectionKey }) => sectionKey === key) ?? []),
    ...advance.sections.filter(isOwn),
  ].map(({ sectionKey, label, fields }) => ({
    heading: labels.section(sectionKey, label),
    rows: (ADVANCE_FIELDS[sectionKey as keyof typeof ADVANCE_FIELDS] ?? Object.keys(fields)).map((fieldKey) => ({
      label: labels.field(sectionKey, fieldKey),
      value: fields[fieldKey]?.trim() ?? "",
    })),
  }));
  // Blank parts are dropped before joining, so a contact with only a phone number prints just
  // that, and one with no details gets an empty value.
  const contacts = advance.collaborators.map(({ role, name, phone, email }) => ({
    label: labels.contact(role),
    value: [name, phone, email].filter(Boolean).join(" · "),
  }));
  // The contacts are added before the filtering, so they follow the same rule as the sections:
  // rows without a value go first, then groups left without rows, heading included.
  return {
    title: labels.title(advance.performerName),
    subtitle: labels.subtitle,
    groups: [...groups, { heading: labels.contactsHeading, rows: contacts }]
      .map((group) => ({ ...group, rows: group.rows.filter(({ value }) => value) }))
      .filter(({ rows }) => rows.length > 0),
  };
}

/** The sheet on paper, for `PrintDialog`. */
export const PerformerSheetPage = ({ sheet: { title, subtitle, groups } }: { sheet: PerformerSheet }) => (
  <main style={{ padding: 24 }}>
    <h1 style={{ fontSize: 20, margin: "0 0 4px" }}>{title}</h1>
    <p style={{ color: "#666", margin: "0 0 16px" }}>{subtitle}</p>
    {groups.map(({ heading, rows }) => (
      <section key={heading} style={{ breakInside: "avoid" }}>
        <h2 style={{ fontSize: 15, margin: "16px 0 8px", borderBottom: "1px solid #ccc" }}>{heading}</h2>
        <dl style={{ display: "grid", gridTemplateColumns: "200px 1fr", gap: "4px 12px", margin: 0 }}>
          {rows.flatMap(({ label, value }, at) => [
            <dt key={`label ${at}`} style={{ fontWeight: "bold" }}>
              {label}
            </dt>,
            <dd key={`value ${at}`} style={{ margin: 0, whiteSpace: "pre-wrap" }}>
              {value}
            </dd>,
          ])}
        </dl>
      </section>
    ))}
  </main>
);

import type { EmModule } from "@/workspace/modules";

export const DOCUMENT_KINDS = [
  "contract",
  "rider",
  "invoice",
  "budget",
  "stage_plot",
  "floor_plan",
  "permit",
  "insurance",
  "setlist",
  "guest_list",
  "press_release",
  "marketing_material",
  "receipt",
  "proposal",
  "schedule",
  "spreadsheet",
  "presentation",
  "other",
] as const;

/** What a document is. `eventManagement:documentKinds` names them. */
export type DocumentKind = (typeof DOCUMENT_KINDS)[number];

/** Where a document is filed by itself, once Orin has read it. */
const MODULES: Partial<Record<string, EmModule>> = {
  contract: "finance",
  rider: "hospitality",
  invoice: "finance",
  budget: "finance",
  receipt: "finance",
  stage_plot: "technical",
  floor_plan: "technical",
  setlist: "technical",
  schedule: "travelAndAccommodation",
};

export const moduleOfKind = (kind?: string | null): EmModule | undefined => MODULES[kind ?? ""];

/** The first that matches gives the kind. */
const NAME_RULES: [RegExp, DocumentKind][] = [
  [/contract|agreement/, "contract"],
  [/rider/, "rider"],
  [/invoice/, "invoice"],
  [/budget/, "budget"],
  [/plot/, "stage_plot"],
  [/floor[_\s-]?plan/, "floor_plan"],
  [/permit/, "permit"],
  [/insurance|coi/, "insurance"],
  [/setlist/, "setlist"],
  [/guest[_\s-]?list/, "guest_list"],
  [/press[_\s-]?release/, "press_release"],
  [/marketing/, "marketing_material"],
  [/receipt/, "receipt"],
  [/proposal/, "proposal"],
  [/manifest|travel/, "schedule"],
  [/\.(xlsx?|csv)$/, "spreadsheet"],
  [/\.pptx?$/, "presentation"],
];

/** What a PDF with a name that says nothing is, by where it is filed. */
const PDF_KINDS: Partial<Record<EmModule, DocumentKind>> = {
  finance: "invoice",
  technical: "rider",
  hospitality: "rider",
  travelAndAccommodation: "schedule",
};

/** What a file's name says that it is. */
export function inferDocumentKind(fileName: string, module?: EmModule): DocumentKind {
  const name = fileName.toLowerCase();
  const [, kind] = NAME_RULES.find(([pattern]) => pattern.test(name)) ?? [];
  return kind ?? (module && name.endsWith(".pdf") ? PDF_KINDS[module] : undefined) ?? "other";
}

/** "Pass" alone, as Scandinavians call theirs, is mostly one of the event's own. Macs write "ポ" as two characters. */
export const isPassport = ({ name }: { name: string }): boolean =>
  /passport|passeport|pasaporte|reisepass|paspor|паспорт|パスポート/i.test(name.normalize());

const SUMMARIES: Partial<Record<string, string>> = {
  contract:
    "parsed {name} as a performance contract and pulled out its financial terms and approval clauses. Switch to Tasks or Notes to link them to the rest of the event.",
  rider:
    "parsed {name} as a rider. Its technical and hospitality requirements are items now, so that the production crew can meet them on site.",
  invoice:
    "parsed {name} as an invoice and pulled its amount, currency and payment terms into Finance for reconciliation.",
  budget: "parsed {name} as a budget and flagged its total and the larger variances for the production team.",
  stage_plot: "stored {name} as a floor or stage plot. It has no fields to read: preview it to confirm the placement.",
  schedule: "parsed {name} as travel or scheduling logistics and linked its names and dates to the artists and crew.",
};

/** What Orin says of a document in the demonstration, where nothing is truly read. */
export function demoAnalysisSummary(kind: DocumentKind | "agreement", fileName: string): string {
  const known = { agreement: "contract", floor_plan: "stage_plot" }[kind as string] ?? kind;
  const text =
    SUMMARIES[known] ??
    "stored {name} but couldn't tell for certain what it is. Open it to review and file it by hand.";
  return `Orin ${text.replace("{name}", () => fileName.replace(/\.[^.]*$/, ""))}`;
}

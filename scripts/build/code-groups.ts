/** All that the groups below name: a test tells when one no longer finds its file. */
export const groupedModules: string[] = [];

/** Matches these modules below src/; a name that ends in a slash is a whole folder. */
function modules(...paths: string[]): RegExp {
  const names = paths.map((path) => (path.endsWith("/") ? path : `${path}\\.`));
  groupedModules.push(...names);
  return new RegExp(`src/(${names.join("|")})`.replaceAll("/", "[\\\\/]"));
}

// What the sign-in and the dashboard both need. Whatever is missing here brings the sign-in to every page.
const START = modules(
  "app/(main(?=\\.tsx)|services/PageServices)",
  "auth/(guest-draft-service|passkeys/enrollment-state)",
  "kit/browser/(after-paint|load-script|reveal|useHeldTab)",
  "kernel/(AfterDrawing|api/page|asset|boot-loader|cache/(freshness|OfflineNotice)|form/(form-values|same-values|submitted-form|untold-failures)|frame/PreLoader|session/shared-computer)",
  "kit/inputs/(Input|TwCheckbox)",
  "kit/form/(form-field-context|FormControl|FormControlLabel|useAskOnReload)",
  "kit/popups/Hint",
  "kit/status/loaded",
  "kit/values/sentences",
);
const SIGN_IN_ICONS = /lucide-react.*icons.(eye|eye-off|fingerprint-pattern|globe)\./;
const FORM = modules("kernel/form/Form", "kit/form/TextField");

// The start of the pages that a link opens, on a phone with a poor connection. The dashboard needs most of it too.
const LINKED = modules(
  "app/TokenDoor",
  "kernel/(api/(fallback-fields|http-errors)|cache/queries|form/useWrite|format/useFormat|when-wanted)",
  "kit/(badges/(Badge|StatusBadge|StatusDot)|browser/useDebouncedValue|dialogs/RouteLeavingGuard|display/InlineAvatar)",
  "kit/(inputs/SegmentedSwitch|layout/SurfaceCard|status/(EmptyState|LoadState)|values/(compare-names|group-by))",
  "portals/((?!ScoreForm)[A-Za-z-]+|page/(?!SaveButton)[A-Za-z-]+)",
  "workspace/(describe-failure|useSectionLabels)",
);
// What nearly every signed-in page is made of, and the larger linked ones.
const CONTROLS = modules(
  "events/form/wall-clock",
  "kernel/events/event-time",
  "kernel/(api/request-key|downloads/save-file|lists/(useInnerPages|useStepBack))",
  "kernel/format/(currencies|minor-units|money|wall-clock)",
  "kit/actions/(Actions|copy-text|useIsResting)",
  "kit/badges/CountBadge",
  "kit/browser/",
  "kit/dialogs/useConfirm",
  "kit/display/animate-number",
  "kit/grid/find-scroll-parent",
  "kit/html/outside-pictures",
  "kit/icons/SlotIcon",
  "kit/inputs/(SearchInput|SelectableTile|SwitchField|Toggle|TwRadio)",
  "kit/layout/(Card|DashboardSectionShell|SectionHeader|fade-edges)",
  "kit/phone/phone-country",
  "kit/select/Select",
  "kit/status/(ProgressBar|Spinner|useNow)",
  "kit/table/row-press",
  "kit/values/(email-address|sentence-list)",
  "kit/walkthrough/walkthrough",
  "workspace/sections",
);
// What records are made of, in the workspace and on the larger linked pages alike.
const RECORDS = modules(
  "artists/hub-ref",
  "kernel/(lists/useOpened|shareable-address)",
  "kit/(actions/Clipboard|display/(DefinitionList|QrCode|RecordList|Timeline)|icons/Caret|layout/(Fold|Part|ReadOnlySection))",
  "workspace/(approval-facts|collection|link-state)",
);
/** The account menu's, and an exit on the site's map. */
const SHARED_ICONS = /lucide-react.*icons.log-out\./;
// The frame with the rest that nearly every signed-in page uses: one file in place of fifty.
const FRAME = modules(
  "app/SignedInLayer",
  "assistant/(agent-access|AssistantEntry|open-assistant)",
  "events/container/EventContainer",
  "kernel/brands/useOpenBrand",
  "kernel/cache/(cache-store|offline-session|OfflineQueries|usePolledQuery)",
  "kernel/events/useOpenEvent",
  "kernel/frame/(MissingSection|NotFoundPage|SectionContainer)",
  "kernel/roles/(PermissionDeniedPage|useMay)",
  "kernel/support",
  "kit/dialogs/Drawer",
  "kit/event-card/(EventFact|EventPosterImage)",
  "kit/walkthrough/(walkthrough|useWalkthrough)",
);
// What stands around every section of the workspace, and what its first one, Today, shares with others.
const WORKSPACE = modules(
  "workspace/frame/",
  "workspace/(booking-imports|collection-writes|days|proposals|subject|task-words|tasks|useCollection)",
  "workspace/(approvals/approvals|today/today)",
  "artists/(documents|document-kinds|HubLink)",
  "kit/(icons/AssistantMark|walkthrough/definitions/today)",
);
// The site's map and phone numbers need them without the frame.
const COUNTRIES = modules("kernel/places/countries");
const LISTS = modules(
  "kernel/lists/",
  "kernel/downloads/csv",
  "kit/status/RefreshingSection",
  "kit/table/(DataTable|FilterBar|FilterConditionBuilder|RowLink|SelectionFrame)",
);
const EXPORTS = modules("kernel/downloads/(ExportBanner|useQueuedExport)", "orders/useEventListExport");
const STATS = modules("kit/display/(StatCard|StatStrip)");
const CHARTS = modules("kit/charts/(DonutPieChart|Plot|SeriesChart)");
const REPORTS = modules("analytics/(PromoCodeSalesTable|report-problem|reports/report-fields)");
const PERIODS = modules("kit/date-picker/PeriodPicker");
// Linked pages take files too, without the rest of an editor.
const UPLOADS = modules("kit/files/(FileUploader|PhotoPicker)");
// Traders' own pages need it without the workspace.
const TRADERS = modules("site/(traders|useTraderLabels)");
// What larger editors have beside their fields.
const DRAG = modules("kit/drag/");
const EDITING = modules(
  "kernel/(form/upload-fields|pickers/(EventPicker|SearchSelect))",
  "kernel/uploads/",
  "kit/(layout/DisclosurePanel|popups/PopoverPanel|rich-text/RichTextEditor|table/ShowMoreButton|values/slug)",
  "kit/walkthrough/WalkthroughReplayButton",
);
const HTML = modules("kit/html/clean-html");
// What the panels of the website editor share with it.
const WEBSITES = modules(
  "websites/saving/",
  "websites/fields/WritingHelp",
  "websites/page/links",
  "websites/saving/SubmitRow",
  "websites/editor/editor-view",
  "websites/sites/(site-queries|site-settings|website-builder-service|useSiteActions)",
  "websites/events/useSiteEvents",
  "websites/ideas/useSiteIdeas",
);
const FIELDS = modules(
  "kernel/form/(CreateBar|FormDialog|MoneyField|ReasonDialog|SaveBar|TellUnsaved)",
  "kit/form/(fields|RowsField)",
);

// Each group takes what it imports along, less what an earlier one has: few requests for what loads together.
export const CODE_GROUPS = [
  { name: "vendor", test: /node_modules.(react|react-dom|react-redux|@reduxjs|i18next)[\\/]/ },
  { name: "start", test: (id: string) => START.test(id) || SIGN_IN_ICONS.test(id) },
  { name: "form", test: FORM },
  // Without the first page itself, whose style sheet must never load after the dashboard's.
  { name: "sign-in", test: modules("auth/sign-in/PasswordSignIn") },
  { name: "router", test: /node_modules.(react-router|@tanstack.react-query)[\\/]/ },
  { name: "linked", test: LINKED },
  { name: "controls", test: (id: string) => CONTROLS.test(id) || SHARED_ICONS.test(id) },
  { name: "records", test: RECORDS },
  { name: "countries", test: COUNTRIES },
  { name: "dashboard", test: modules("app/AppRoot") },
  { name: "frame", test: FRAME },
  { name: "periods", test: PERIODS },
  { name: "workspace", test: WORKSPACE },
  { name: "lists", test: LISTS },
  { name: "exports", test: EXPORTS },
  { name: "stats", test: STATS },
  { name: "charts", test: CHARTS },
  { name: "fields", test: FIELDS },
  { name: "reports", test: REPORTS },
  { name: "drag", test: DRAG },
  { name: "html", test: HTML },
  { name: "uploads", test: UPLOADS },
  { name: "editing", test: EDITING },
  { name: "websites", test: WEBSITES },
  { name: "traders", test: TRADERS },
  // What many sections of these areas share.
  { name: "sections", test: modules("workspace/"), minShareCount: 5 },
  { name: "social", test: modules("social/"), minShareCount: 6 },
];

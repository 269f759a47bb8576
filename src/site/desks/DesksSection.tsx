/*
 * Shows one of four views of the event's desks, and a no-access message to those who can't manage
 * it. The chosen view is read from the address and not kept in state, so a link can open any of
 * them. The views lead to one another through `show`, for example when the registration view asks
 * for a new link of a certain kind. A desk that is opened from the list leads either to a view
 * here or to the section where it belongs.
 */
import { useNavigate, useSearchParams } from "react-router";
import { DeskLinksList } from "@/desks/DeskLinksList";
import { LINK_KINDS } from "@/desks/desk-kinds";
import { useDesksLabels } from "@/desks/useDesksLabels";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { desksWalkthrough } from "@/kit/walkthrough/definitions/site";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { sectionAddress } from "@/workspace/sections";
import { useWorkspace } from "@/workspace/useWorkspace";
import { GateView } from "./GateView";
import { OnSiteView } from "./OnSiteView";
import { RegistrationView } from "./RegistrationView";

/**
 * These words are also the values of `view` in the address, so renaming one changes which links
 * still work.
 */
type View = "links" | "on-site" | "gate" | "registration";

/** The desks that have their place in another section. */
const ELSEWHERE = {
  hand_out: ["passes", { desk: "hand-out" }],
  meal_point: ["meals", {}],
  kit: ["kit", {}],
  arrivals: ["arrivals", { view: "gate" }],
} as const;

/** Every desk of the event, the links that let others work them, and who is on site. */
export function DesksSection() {
  const { t } = useDesksLabels();
  const { canManage } = useWorkspace();
  // `Desks` is a component of its own, so that its hooks, the walkthrough among them, run for
  // managers only.
  if (canManage) return <Desks />;
  return (
    <DashboardSectionShell title={t("title")}>
      <EmptyState iconName="security" title={t("noAccess.title")} description={t("noAccess.body")} />
    </DashboardSectionShell>
  );
}

function Desks() {
  const { t } = useDesksLabels();
  const { eventId } = useWorkspace();
  const navigate = useNavigate();
  const [address] = useSearchParams();
  const views: { value: View; label: string }[] = [
    { value: "links", label: t("views.links") },
    { value: "on-site", label: t("views.onSite") },
    { value: "gate", label: t("views.gate") },
    { value: "registration", label: t("views.registration") },
  ];
  // A missing or unknown `view` falls back to the first entry, so the order of the list makes
  // "links" the default.
  const { value: view, label } = views.find(({ value }) => value === address.get("view")) ?? views[0]!;
  // Lets through only a kind that `LINK_KINDS` contains; any other word in the address gives
  // undefined.
  const startKind = LINK_KINDS.find((kind) => kind === address.get("new"));
  const { anchors } = desksWalkthrough;
  useWalkthrough(desksWalkthrough, { enabled: view === "links" });

  // A kind to start with is forgotten by that.
  const show = (next: View, more?: { new: string }) =>
    void navigate(sectionAddress(eventId, "desks", { view: next, ...more }), { replace: true });

  function openDesk(kind: string): void {
    if (kind === "staff_gate") return show("gate");
    if (kind === "registration") return show("registration");
    // A kind without an entry falls back to an empty array, so `section` is undefined and nothing
    // happens. "arrivals" gives that section with `view` set to "gate".
    const [section, query] = ELSEWHERE[kind as keyof typeof ELSEWHERE] ?? [];
    // Unlike `show`, this adds to the browser's history, so going back returns to the desks.
    if (section) void navigate(sectionAddress(eventId, section, query));
  }

  return (
    <DashboardSectionShell title={t("title")} subtitle={t("subtitle")} walkthroughId={anchors.header}>
      <TabsGroup
        variant="sections"
        aria-label={t("views.label")}
        data-walkthrough={anchors.views}
        tabs={views}
        selectedValue={view}
        onChange={(next) => show(next)}
      />
      <div role="tabpanel" aria-label={label} className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4">
        {view === "links" && <DeskLinksList eventId={eventId} startKind={startKind} onOpenDesk={openDesk} />}
        {view === "on-site" && <OnSiteView eventId={eventId} onOpenGate={() => show("gate")} />}
        {view === "gate" && <GateView eventId={eventId} />}
        {view === "registration" && (
          <RegistrationView eventId={eventId} onShareLink={(kind) => show("links", { new: kind })} />
        )}
      </div>
    </DashboardSectionShell>
  );
}

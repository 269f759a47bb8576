/*
 * Chooses the screen for a desk link by the desk's kind and shows it below the event's public
 * header. The token becomes one door, and the transports are built from that door, so a screen
 * reaches the server through the link it was opened with. The backstage screen leaves early,
 * without header or transport provider. Every screen but the hand-out one is loaded when it is
 * first needed, and a kind that has no screen ends in an explanation.
 */
import { Suspense, useEffect, useMemo, type ReactNode } from "react";
import { loadTexts } from "@/i18n/config";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { PublicHeader } from "@/portals/PublicFrame";
import { lazyPart } from "@/kit/lazy-part";
import { HandOutScreen } from "../HandOutScreen";
import { linkDoor } from "../transport/desk-door";
import { deskTransport } from "../transport/desk-transport";
import { staffGateTransport } from "../transport/staff-gate-transport";
import { DeskTransportProvider } from "../transport/useDeskTransport";
import { useDesksLabels } from "../useDesksLabels";
import type { DeskLinkPageData } from "./desk-link";

/**
 * The lazy parts are made once, outside the component. Made during a render, each would be a new
 * component type every time, and React would mount the screen afresh and lose its state.
 */
const MealPoint = lazyPart(async () => (await import("../MealPointScreen")).MealPointScreen);
const Kitchen = lazyPart(async () => (await import("../meals/KitchenLinkBody")).KitchenLinkBody);
const Registration = lazyPart(
  async () => (await import("../registration/RegistrationLinkBody")).RegistrationLinkBody,
  ["eventRegistration"],
);
const GuestKiosk = lazyPart(async () => (await import("../registration/Kiosk")).Kiosk, ["eventRegistration"]);
const Calendar = lazyPart(async () => (await import("./CalendarFeedBody")).CalendarFeedBody, ["eventSmallItems"]);
const LeadScanner = lazyPart(
  async () => (await import("../leads/LeadScannerLinkBody")).LeadScannerLinkBody,
  ["eventLeads"],
);
const StaffGate = lazyPart(async () => (await import("./StaffGateScreen")).StaffGateScreen);
const Backstage = lazyPart(
  async () => (await import("../screen/BackstageScreen")).BackstageScreen,
  ["eventSmallItems"],
);
const SessionDoor = lazyPart(async () => (await import("./SessionDoorConsole")).SessionDoorConsole, ["eventSessions"]);

/** The desk that a link is for. */
export function DeskLinkBody({ token, page }: { token: string; page: DeskLinkPageData }) {
  const { organiser, event, desk } = page;
  // An empty timezone is passed on as undefined, the same as none.
  const { t, kindLabel, zoneLabel, dateTimeLabel } = useDesksLabels(event.timezone || undefined);
  const { canOverride, kind, session } = desk;
  // Door and transports stay the same objects until the token or the right to override changes.
  // Without the memos every render would give the provider below a new value, and everything that
  // reads it would render again.
  const door = useMemo(() => linkDoor(token, canOverride), [token, canOverride]);
  const transport = useMemo(() => deskTransport(door), [door]);
  const gate = useMemo(() => staffGateTransport(door), [door]);
  // A staff gate is placed by its zone, every other kind by its service point.
  const place = kind === "staff_gate" ? zoneLabel(desk.zone) : desk.servicePoint;
  // For somebody's missing induction: the connection may be gone by then.
  useEffect(() => void loadTexts(["eventStaffDocuments"]), []);

  // This return has to stay below the hooks above, which must run in the same order on every
  // render.
  if (kind === "backstage_screen")
    return (
      <Suspense fallback={<LoadingPanel />}>
        <Backstage token={token} page={page} />
      </Suspense>
    );

  // Guests needn't know where it stands, and until when.
  const isKiosk = kind === "kiosk";
  // The entries are functions, so only the chosen kind's element is created.
  const bodies: Record<string, () => ReactNode> = {
    hand_out: () => <HandOutScreen />,
    meal_point: () => <MealPoint />,
    calendar_feed: () => <Calendar token={token} stageName={desk.stage?.name ?? null} />,
    kitchen: () => <Kitchen token={token} />,
    registration: () => <Registration door={door} />,
    kiosk: () => <GuestKiosk door={door} />,
    // The key mounts a fresh screen when the zone changes, so nothing from one gate carries over
    // to another. Without a zone the id is "0".
    staff_gate: () => (
      <StaffGate key={desk.zone?.id} transport={gate} zoneId={desk.zone?.id ?? "0"} zoneName={zoneLabel(desk.zone)} />
    ),
    lead_scanner: () => <LeadScanner token={token} />,
    // Without a session this gives no element, and the page falls through to the same explanation
    // as for an unknown kind.
    session_door: () => session && <SessionDoor door={door} sessionId={session.id} timezone={event.timezone} />,
  };
  // A kind that isn't in the table gives undefined here instead of throwing.
  const body = bodies[kind]?.();
  return (
    <>
      <PublicHeader organiser={organiser} title={event.name} facts={isKiosk ? [] : [kindLabel(kind), place, desk.name]}>
        {!isKiosk && desk.expiresAt && (
          <p className="tw:text-sm tw:text-ink-soft">{t("page.worksUntil", { when: dateTimeLabel(desk.expiresAt) })}</p>
        )}
      </PublicHeader>
      {body ? (
        <Suspense fallback={<LoadingPanel />}>
          <DeskTransportProvider value={transport}>{body}</DeskTransportProvider>
        </Suspense>
      ) : (
        <EmptyState
          iconName="info"
          titleAs="h2"
          title={t("page.unknownTitle")}
          description={t("page.unknownBody", { event: event.name })}
        />
      )}
    </>
  );
}

import { lazy, Suspense, useMemo } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { EmptyState } from "@/kit/status/EmptyState";
import { PublicHeader } from "@/portals/PublicFrame";
import { HandOutScreen } from "../HandOutScreen";
import { linkDoor } from "../transport/desk-door";
import { deskTransport } from "../transport/desk-transport";
import { DeskTransportProvider } from "../transport/useDeskTransport";
import type { DeskLinkPageData } from "./desk-link";

const SessionDoor = lazy(async () => ({ default: (await import("../SessionDoorConsole")).SessionDoorConsole }));

/** The desk that a link is for. */
export function DeskLinkBody({ token, page }: { token: string; page: DeskLinkPageData }) {
  const { t } = useTranslation("eventDesks");
  const format = useFormat();
  const { organiser, event, desk } = page;
  const { canOverride } = desk;
  const door = useMemo(() => linkDoor(token, canOverride), [token, canOverride]);
  const transport = useMemo(() => deskTransport(door), [door]);
  const kind = t(`kinds.${desk.kind}`, { defaultValue: "" });
  return (
    <>
      <PublicHeader organiser={organiser} title={event.name} facts={[kind, desk.servicePoint, desk.name]}>
        {desk.expiresAt && (
          <p className="tw:text-sm tw:text-ink-soft">
            {t("page.worksUntil", { when: format.moment(desk.expiresAt, { timeZone: event.timezone || undefined }) })}
          </p>
        )}
      </PublicHeader>
      {desk.kind === "hand_out" ? (
        <DeskTransportProvider value={transport}>
          <HandOutScreen />
        </DeskTransportProvider>
      ) : desk.kind === "session_door" && desk.session ? (
        <Suspense>
          <SessionDoor door={door} sessionId={desk.session.id} timezone={event.timezone} />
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

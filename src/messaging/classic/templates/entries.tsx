/*
 * Decides whether a brand's or an event's templates page shows the classic list or leads on to the
 * hub. Both entries work out their origin and access, and leave the choice to TemplatesEntry.
 */
import { Navigate } from "react-router";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useCurrentRoute } from "@/kernel/frame/route";
import type { Origin } from "../../email-template-service";
import { useBrandMessagingAccess, useEventMessagingAccess } from "../../use-messaging-access";
import { sectionPathOf } from "../origin";
import { EmailTemplates } from "./EmailTemplates";

/** Those who have the hub keep their templates there, unless they ask for the previous page. */
function TemplatesEntry({ origin, hasHub }: { origin: Origin; hasHub: boolean }) {
  const isClassic = useCurrentRoute()?.path.endsWith("/classic");
  // Replaces the history entry; otherwise going back would land here and redirect again. Without a
  // current route the path doesn't count as classic.
  if (hasHub && !isClassic) return <Navigate replace to={`${sectionPathOf(origin)}/messaging/templates`} />;
  return <EmailTemplates origin={origin} />;
}

/**
 * The hooks stand inside the JSX but still run on each render in the same order, as React
 * requires.
 */
export const BrandCreateTemplate = () => (
  <TemplatesEntry origin={{ type: "brand", id: useOpenBrand().id }} hasHub={useBrandMessagingAccess().hasAccess} />
);

export const EventCreateTemplate = () => (
  <TemplatesEntry origin={{ type: "events", id: useOpenEvent().id }} hasHub={useEventMessagingAccess().hasAccess} />
);

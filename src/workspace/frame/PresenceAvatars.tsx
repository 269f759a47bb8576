/*
 * Shows a row of faces, each with its name as a tooltip, and nothing when nobody else is there.
 * Viewers beyond the limit share one last face that bears their number. The group's label counts
 * all of them, shown or not.
 */
import { useTranslation } from "react-i18next";
import { InlineAvatar, type InlineAvatarProps } from "@/kit/display/InlineAvatar";
import { OverlayTrigger } from "@/kit/popups/OverlayTrigger";
import { comma } from "@/kit/values/sentences";
import type { PresenceViewer } from "../live/people-records";

const MOST_SHOWN = 3;

/** Who else has the workspace open. */
export function PresenceAvatars({ viewers }: { viewers: PresenceViewer[] }) {
  const { t } = useTranslation("eventOps", { keyPrefix: "presence" });
  if (!viewers.length) return null;
  // With five viewers, three get a face of their own, and the last reads "+2" with the other two
  // names in its tooltip.
  const others = viewers.slice(MOST_SHOWN).map(({ name }) => name);
  return (
    <fieldset aria-label={t("viewing", { count: viewers.length })} className="tw:flex tw:w-fit">
      {viewers.slice(0, MOST_SHOWN).map(({ id, name }) => (
        <Face key={id} name={name} />
      ))}
      {others.length > 0 && (
        <Face name={others.join(comma())} color="var(--color-sunken)">
          +{others.length}
        </Face>
      )}
    </fieldset>
  );
}

const Face = ({ name, ...rest }: Pick<InlineAvatarProps, "color" | "children"> & { name: string }) => (
  <OverlayTrigger tooltip={name} placement="top">
    <span className="tw:flex tw:rounded-full tw:ring-2 tw:ring-surface tw:not-first:-ml-1.5">
      <InlineAvatar name={name} size={28} {...rest} />
    </span>
  </OverlayTrigger>
);

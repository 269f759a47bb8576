import { HubCard } from "@/artists/HubCard";
import { Button } from "@/kit/actions/Button";
import { RecordRow } from "@/kit/display/RecordList";
import { Icon } from "@/kit/icons/Icon";
import { callTo } from "@/kit/phone/call-to";
import type { DaySheet } from "../../day-sheet";
import { useShowDayLabels } from "../useShowDayLabels";

/** Who to call, with the buttons to do so. */
export function SheetContacts({ contacts }: Pick<DaySheet, "contacts">) {
  const { t } = useShowDayLabels();
  // Without contacts there is no card at all, rather than a heading over nothing. The hook above
  // has to run first, as React needs the same hooks on every render.
  if (!contacts.length) return null;
  return (
    <HubCard title={t("sheet.contacts")} icon="phone-call">
      {contacts.map(({ name, role, phone, email }, place) => (
        <RecordRow
          key={place}
          title={name}
          // A number isn't torn apart at the end of a line.
          notes={[role, phone?.replaceAll(" ", "\u00a0"), email]}
        >
          <span className="tw:flex tw:gap-2 tw:print:hidden">
            {phone && (
              <Button
                as="a"
                size="icon"
                variant="tertiary"
                aria-label={t("sheet.call", { name })}
                startIcon={<Icon name="phone-call" size={16} />}
                href={callTo(phone)}
              />
            )}
            {email && (
              <Button
                as="a"
                size="icon"
                variant="tertiary"
                aria-label={t("sheet.email", { name })}
                startIcon={<Icon name="email-templates" size={16} />}
                href={`mailto:${encodeURIComponent(email).replace("%40", "@")}`}
              />
            )}
          </span>
        </RecordRow>
      ))}
    </HubCard>
  );
}

/*
 * Lays out the small marks and badges in four wrapping rows, with fixed sample values and no state
 * of its own. The samples are picked so that the different branches of the components show side by
 * side. The `Chip` here is the one from the classic folder, which takes `value`, and not the one
 * in this folder, which takes `text`.
 */
import { AssistantMark, TypingMark } from "../icons/AssistantMark";
import { Button } from "../actions/Button";
import { Chip } from "../classic/Chip";
import { CountBadge } from "./CountBadge";
import { CustomerVisitsBadge } from "./CustomerVisitsBadge";
import { DownloadQR } from "../actions/DownloadQR";
import { InlineAvatar } from "../display/InlineAvatar";
import { QrCode } from "../display/QrCode";
import { ReviewScoreBadge } from "../classic/ReviewScoreBadge";
import { SectionBadge } from "../classic/SectionBadge";
import { StaffOnlyBadge } from "./StaffOnlyBadge";
import { StageBadge } from "./StageBadge";
import { StatusBadge } from "./StatusBadge";
import { StatusDot, statusColors } from "./StatusDot";
import { TruncatedText } from "../classic/TruncatedText";

/**
 * Each string is also the React key in its list, so no two may be equal. The first list grows with
 * the index, 24 + 8 * index, which gives sizes 24, 32, 40 and 48.
 */
const people = ["Mara de Vries", "Tomás Ibarra", "june.park@example.com", "Olu"];
/**
 * Goes to both the drawn code and the download, so the two hold the same link.
 */
const link = "https://tickets.example/lantern-nights";

/**
 * One event and seven take the two branches of the visits badge, and 120 passes the default cap
 * and shows as "99+". Among the statuses, "awaiting_approval" gets its colour from its prefix,
 * while "cancelled" and "ended" are in no word list and fall back to silver.
 */
export default function MarksExample() {
  return (
    <div className="tw:flex tw:flex-col tw:gap-4 tw:*:flex tw:*:flex-wrap tw:*:items-center tw:*:gap-3">
      <div>
        {people.map((name, index) => (
          <InlineAvatar key={name} name={name} size={24 + 8 * index} />
        ))}
        {people.map((name) => (
          <InlineAvatar key={name} name={name} size={32} tone="ghost" shape="rounded" />
        ))}
        <AssistantMark isActive />
        <TypingMark label="Writing" />
      </div>
      <div>
        <StaffOnlyBadge />
        <StaffOnlyBadge variant="icon" />
        <CustomerVisitsBadge eventsAttended={1} newBadgeText="New" />
        <CustomerVisitsBadge eventsAttended={7} newBadgeText="New" />
        <CountBadge count={4} />
        <CountBadge count={120} tone="accent" />
        <CountBadge count={2} tone="danger" size="sm" />
        <SectionBadge title="This week" />
        <StageBadge name="Main stage" color="#c13f73" emphasis="primary" />
        <StageBadge name="Garden" color="#1b9a7d" size="sm" />
        {["confirmed", "scheduled", "awaiting_approval", "cancelled", "ended"].map((status) => (
          <StatusBadge key={status} status={status} />
        ))}
        {Object.entries(statusColors).map(([name, color]) => (
          <StatusDot key={name} color={color} ariaLabel={name} />
        ))}
      </div>
      <div>
        <Chip value="Techno" isSelected onSelectChip={() => {}} />
        <Chip value="House" />
        <Chip value="Jazz" disableClear />
        <ReviewScoreBadge score={8} label="Very good" reviewsLabel="412 reviews" ariaLabel="8.0, very good" />
        <TruncatedText text="Lantern Nights: the long opening weekend" className="tw:w-40" />
      </div>
      <div>
        <QrCode value={link} size={120} ariaLabel="Link to the event" />
        <DownloadQR value={link} fileName="event.png">
          <Button variant="tertiary">Download QR code</Button>
        </DownloadQR>
      </div>
    </div>
  );
}

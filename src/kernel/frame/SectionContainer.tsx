import { Outlet } from "react-router";
import { isForbiddenError, isNotFoundError } from "../api/http-errors";
import { MissingSection } from "./MissingSection";
import { useFrameNavigation } from "./navigation/navigation";
import { NotFoundPage } from "./NotFoundPage";

/** Stands around every page of a brand or a tour. The frame loads the record; its pages are shown once it is there. */
export function SectionContainer() {
  const { section, viewer } = useFrameNavigation();
  if (!section) return <NotFoundPage />;
  // A copy from earlier will do without a connection, but not against the server's word.
  const isWithdrawn = isForbiddenError(section.failure) || isNotFoundError(section.failure);
  if (isWithdrawn || !viewer[section.kind]) return <MissingSection section={section} />;
  return <Outlet key={`${section.kind}/${section.id}`} />;
}

import { Navigate, useLocation } from "react-router";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { PermissionDeniedPage } from "@/kernel/roles/PermissionDeniedPage";

/** The bare address of an event, brand or tour leads to the first of its pages that the user may open. */
export function SectionStartPage() {
  const { groups } = useFrameNavigation();
  const { search } = useLocation();
  const first = groups.flatMap(({ items }) => items).find(({ visible, disabled }) => visible && !disabled);
  return first ? <Navigate to={first.href + search} replace /> : <PermissionDeniedPage />;
}

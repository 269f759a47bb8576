import { Navigate, useParams } from "react-router";

/** The address of a record that has no page of its own leads to its section. */
export function SectionOfRecord() {
  const { id, slug } = useParams();
  return <Navigate replace to={`/event/${id}/management/${slug}`} />;
}

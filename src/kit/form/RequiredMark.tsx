/** The star after a label; the input itself tells assistive technology that it is required. */
export function RequiredMark() {
  return (
    <span aria-hidden className="tw:ml-0.5 tw:text-danger">
      *
    </span>
  );
}

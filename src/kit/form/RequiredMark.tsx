/** The star after a label. It is no text, so that the label reads as before; the input itself says that it is required. */
export function RequiredMark() {
  return <span aria-hidden className="tw:ml-0.5 tw:text-danger tw:after:content-['*']" />;
}

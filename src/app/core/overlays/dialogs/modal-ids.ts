/** The modals that stay open across "[Navigation] Go To Page". */
export const MODAL_IDS = {
  TosDialog: 'tos-dialog',
  PopupAlertModal: 'popup-alerts-modal',
  FiltersDialog: 'filters-dialog',
} as const;

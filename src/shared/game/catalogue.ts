import * as filters from './catalogue_filters';
import * as listing from './catalogue_listing';
import * as options from './catalogue_options';
import * as row from './catalogue_row';
import * as search from './catalogue_search';
import * as submission from './catalogue_submission';

/**
 * The rules of the item-code catalogue under the name and with the members that other documents look for: whatever these
 * modules export, be it imported or not. Code of the pages imports the functions themselves.
 */
export const QeltRyxCodesForm = {
  ...options,
  ...row,
  ...filters,
  ...search,
  ...listing,
  ...submission,
  RYX_MFG_TO_TYPES: options.RYX_MANUFACTURER_TYPES,
  RYX_BROWSE_MANUFACTURERS: options.RYX_SEARCH_MANUFACTURERS,
  RYX_BROWSE_RARITIES: options.RYX_SEARCH_RARITIES,
  RYX_SUBMIT_DLC: options.RYX_DLC_OPTIONS,
  RYX_BROWSE_DLC: options.RYX_DLC_SEARCH_OPTIONS,
  itemMatchesDlcFilter: filters.matchesDlcFilter,
  cardToSubmitFields: submission.submitFieldsFromCard,
};

/*
 * Builds a scope list and a player list in each place that the page marks for them. The choice
 * itself lives in the shared state: a change goes out through the setters, and the targets-changed
 * event makes each picker draw itself anew from that state, which keeps them alike.
 */
import { all, make } from '../../../shared/dom/elements';
import { type Choice, fillSelect } from '../../../shared/dom/select';
import { playerChoices } from '../../players/players_panel';
import { chooseNamedBoostTarget, setPublicBoostScope } from '../../players/scopes';
import { state } from '../../state';

const SCOPES: readonly Choice[] = [
  { value: 'local', label: 'My Character' },
  { value: 'selected', label: 'Named Player' },
  { value: 'nonhost', label: 'Other Players' },
  { value: 'all', label: 'All Players' },
];

/** Puts the choice of players above the gameplay toggles. It is the one that the boosting controls share. */
export function wireFarmingTargetPickers(): void {
  for (const place of all('[data-farming-target-picker]')) {
    const scope = make('select');
    const player = make('select', { 'aria-label': 'Named player' });
    scope.addEventListener('change', () => setPublicBoostScope(scope.value));
    player.addEventListener('change', () => chooseNamedBoostTarget(player.value, 'public'));
    // The player list stands outside the label, which names the scope list only; it has its own
    // aria-label.
    place.append(make('label', { class: 'field' }, make('span', { text: 'Apply to: ' }), scope), player);

    const draw = () => {
      fillSelect(scope, SCOPES, state.publicBoostScope);
      fillSelect(player, playerChoices(), state.selectedTarget);
      // A player's name matters only for the Named Player scope.
      player.hidden = state.publicBoostScope !== 'selected';
    };
    window.addEventListener('qelt-targets-changed', draw);
    // The first drawing can't wait for an event, since the lists start out empty.
    draw();
  }
}

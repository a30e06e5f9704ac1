import type { Catalogue } from './catalogue';
import { LOCALES } from './locales';

/** Texts that the pages ask for by key: English, Spanish, French, Portuguese, German, Dutch. */
const ROWS = {
  mayhem: ['Mayhem 1–20', 'Caos 1–20', 'Chaos 1–20', 'Caos 1–20', 'Chaos 1–20', 'Chaos 1–20'],
  mayhem_amount: [
    'Target Mayhem rank',
    'Rango de Caos deseado',
    'Rang de Chaos visé',
    'Nível de Caos desejado',
    'Gewünschter Chaos-Rang',
    'Gewenste Chaos-rang',
  ],
  level_amount: [
    'Target character level',
    'Nivel de personaje deseado',
    'Niveau de personnage visé',
    'Nível de personagem desejado',
    'Gewünschte Charakterstufe',
    'Gewenst personageniveau',
  ],
  spec_amount: [
    'Target specialization level',
    'Nivel de especialización deseado',
    'Niveau de spécialisation visé',
    'Nível de especialização desejado',
    'Gewünschte Spezialisierungsstufe',
    'Gewenst specialisatieniveau',
  ],
  cash_amount: [
    'Cash added per join',
    'Dinero añadido por entrada',
    'Argent ajouté par arrivée',
    'Dinheiro adicionado por entrada',
    'Geld pro Beitritt',
    'Geld per deelname',
  ],
  eridium_amount: [
    'Eridium added per join',
    'Eridium añadido por entrada',
    'Éridium ajouté par arrivée',
    'Eridium adicionado por entrada',
    'Eridium pro Beitritt',
    'Eridium per deelname',
  ],
  keys_amount: [
    'Keys added per card (1–5) per join',
    'Llaves añadidas por tarjeta (1–5) y entrada',
    'Clés ajoutées par carte (1–5) et par arrivée',
    'Chaves adicionadas por cartão (1–5) e entrada',
    'Schlüssel pro Karte (1–5) und Beitritt',
    'Sleutels per kaart (1–5) per deelname',
  ],
  start: [
    'Start AFK Lobby',
    'Iniciar sala AFK',
    'Démarrer le salon AFK',
    'Iniciar sala AFK',
    'AFK-Lobby starten',
    'AFK-lobby starten',
  ],
  stop: [
    'Stop AFK Lobby',
    'Detener sala AFK',
    'Arrêter le salon AFK',
    'Parar sala AFK',
    'AFK-Lobby beenden',
    'AFK-lobby stoppen',
  ],
  openShift: ['Open SHiFT', 'Abrir SHiFT', 'Ouvrir SHiFT', 'Abrir SHiFT', 'SHiFT öffnen', 'SHiFT openen'],
  closeShift: [
    'Close SHiFT',
    'Cerrar SHiFT',
    'Fermer SHiFT',
    'Fechar SHiFT',
    'SHiFT schließen',
    'SHiFT sluiten',
  ],
  restore: [
    'Close SHiFT / restore controls',
    'Cerrar SHiFT / recuperar los controles',
    'Fermer SHiFT / rétablir les commandes',
    'Fechar SHiFT / restaurar os controles',
    'SHiFT schließen / Steuerung wiederherstellen',
    'SHiFT sluiten / besturing herstellen',
  ],
  walkthroughs: [
    'Walkthroughs',
    'Guías paso a paso',
    'Visites guidées',
    'Guias passo a passo',
    'Anleitungen',
    'Rondleidingen',
  ],
  afkWalkthrough: [
    'AFK Lobby walkthrough',
    'Guía de la sala AFK',
    'Visite guidée du salon AFK',
    'Guia da sala AFK',
    'Anleitung zur AFK-Lobby',
    'Rondleiding AFK-lobby',
  ],
  pull: [
    'Load PC settings',
    'Cargar ajustes del PC',
    'Charger les réglages du PC',
    'Carregar ajustes do PC',
    'PC-Einstellungen laden',
    'Pc-instellingen laden',
  ],
  refresh: [
    'Refresh bookmarks',
    'Actualizar marcadores',
    'Actualiser les favoris',
    'Atualizar favoritos',
    'Lesezeichen aktualisieren',
    'Bladwijzers vernieuwen',
  ],
  addPool: [
    'Add selected to loot',
    'Añadir selección al botín',
    'Ajouter la sélection au butin',
    'Adicionar seleção ao saque',
    'Auswahl zur Beute hinzufügen',
    'Selectie aan buit toevoegen',
  ],
  addFixed: [
    'Add selected to guaranteed items',
    'Añadir selección a los objetos garantizados',
    'Ajouter la sélection aux objets garantis',
    'Adicionar seleção aos itens garantidos',
    'Auswahl zu garantierten Gegenständen hinzufügen',
    'Selectie aan gegarandeerde voorwerpen toevoegen',
  ],
  createFolder: [
    'Create folder',
    'Crear carpeta',
    'Créer un dossier',
    'Criar pasta',
    'Ordner anlegen',
    'Map maken',
  ],
  moveFolder: [
    'Move selected to folder',
    'Mover selección a la carpeta',
    'Déplacer la sélection vers le dossier',
    'Mover seleção para a pasta',
    'Auswahl in Ordner verschieben',
    'Selectie naar map verplaatsen',
  ],
  folder: [
    'Folder path',
    'Ruta de la carpeta',
    'Chemin du dossier',
    'Caminho da pasta',
    'Ordnerpfad',
    'Mappad',
  ],
  count: [
    'Random delivery size',
    'Tamaño de la entrega aleatoria',
    'Taille de la livraison aléatoire',
    'Tamanho da entrega aleatória',
    'Größe der Zufallslieferung',
    'Grootte van de willekeurige levering',
  ],
  all: [
    'Send all selected items · password above 70',
    'Enviar todos los objetos elegidos · contraseña a partir de 70',
    'Envoyer tous les objets choisis · mot de passe au-delà de 70',
    'Enviar todos os itens escolhidos · senha acima de 70',
    'Alle gewählten Gegenstände senden · Passwort ab 70',
    'Alle gekozen voorwerpen sturen · wachtwoord boven 70',
  ],
  random: [
    'Guaranteed items + random fill',
    'Objetos garantizados + relleno aleatorio',
    'Objets garantis + complément aléatoire',
    'Itens garantidos + complemento aleatório',
    'Garantierte Gegenstände + Zufallsauswahl',
    'Gegarandeerde voorwerpen + willekeurige aanvulling',
  ],
  level: ['Max level', 'Nivel máximo', 'Niveau maximal', 'Nível máximo', 'Maximale Stufe', 'Maximaal niveau'],
  spec: [
    'Max specialization rank',
    'Rango máximo de especialización',
    'Rang de spécialisation maximal',
    'Nível máximo de especialização',
    'Maximaler Spezialisierungsrang',
    'Maximale specialisatierang',
  ],
  sdu: [
    'Max SDUs · 3,225',
    'SDU al máximo · 3,225',
    'SDU au maximum · 3,225',
    'SDUs no máximo · 3,225',
    'Maximale SDUs · 3,225',
    'Maximale SDU’s · 3,225',
  ],
  cash: ['Max cash', 'Dinero máximo', 'Argent maximal', 'Dinheiro máximo', 'Maximales Geld', 'Maximaal geld'],
  eridium: [
    'Max Eridium',
    'Eridium máximo',
    'Éridium maximal',
    'Eridium máximo',
    'Maximales Eridium',
    'Maximaal eridium',
  ],
  keys: [
    'Max vault card keys · cards 1–5',
    'Llaves de tarjeta de la cámara al máximo · tarjetas 1–5',
    'Clés de carte de l’Arche au maximum · cartes 1–5',
    'Chaves de cartão da arca no máximo · cartões 1–5',
    'Maximale Kammerkarten-Schlüssel · Karten 1–5',
    'Maximale kluiskaartsleutels · kaarten 1–5',
  ],
  challenges: [
    'Complete non-UVHM challenges',
    'Completar los desafíos sin UVHM',
    'Terminer les défis hors UVHM',
    'Concluir os desafios sem UVHM',
    'Herausforderungen außer UVHM abschließen',
    'Uitdagingen buiten UVHM voltooien',
  ],
  uvhm: ['UVHM 1–7', 'UVHM 1–7', 'UVHM 1–7', 'UVHM 1–7', 'UVHM 1–7', 'UVHM 1–7'],
  cosmetics: [
    'Cosmetics + vehicle unlocks',
    'Cosméticos + vehículos desbloqueados',
    'Cosmétiques + véhicules débloqués',
    'Cosméticos + veículos liberados',
    'Kosmetik + Fahrzeuge freischalten',
    'Cosmetica + voertuigen ontgrendelen',
  ],
  loot: [
    'Send selected loot',
    'Enviar el botín elegido',
    'Envoyer le butin choisi',
    'Enviar o saque escolhido',
    'Gewählte Beute senden',
    'Gekozen buit sturen',
  ],
  auto_accept: [
    'Auto-accept SHiFT friends',
    'Aceptar amigos de SHiFT automáticamente',
    'Accepter les amis SHiFT automatiquement',
    'Aceitar amigos do SHiFT automaticamente',
    'SHiFT-Freunde automatisch annehmen',
    'SHiFT-vrienden automatisch accepteren',
  ],
  auto_kick: [
    'Kick after everyone on the connection finishes',
    'Expulsar cuando todos los de la conexión terminen',
    'Exclure quand tous ceux de la connexion ont fini',
    'Expulsar quando todos da conexão terminarem',
    'Entfernen, wenn alle auf der Verbindung fertig sind',
    'Verwijderen als iedereen op de verbinding klaar is',
  ],
  cleanup_rewards: [
    'Clean reward loot and return originals',
    'Limpiar recompensas y devolver lo original',
    'Retirer les récompenses et rendre les originaux',
    'Limpar recompensas e devolver os originais',
    'Belohnungen aufräumen und Originale zurückgeben',
    'Beloningen opruimen en originelen teruggeven',
  ],
  counts: [
    'Guest joins: {session} this session · {lifetime} lifetime',
    'Entradas de invitados: {session} en esta sesión · {lifetime} en total',
    'Arrivées d’invités : {session} cette session · {lifetime} au total',
    'Entradas de convidados: {session} nesta sessão · {lifetime} no total',
    'Gastbeitritte: {session} in dieser Sitzung · {lifetime} insgesamt',
    'Gastdeelnames: {session} deze sessie · {lifetime} in totaal',
  ],
  unavailable: [
    'unavailable',
    'no disponible',
    'indisponible',
    'indisponível',
    'nicht verfügbar',
    'niet beschikbaar',
  ],
} as const;

export type RowKey = keyof typeof ROWS;

export type Rows = Readonly<Record<string, readonly string[]>>;

/** The rows with a column for every language; the catalogue's reviewed wording takes the place of their own. */
export function languageRows(catalogue: Catalogue, reviewed: readonly string[]): Rows {
  return Object.fromEntries(
    Object.entries(ROWS).map(([key, row]) => {
      const english = row[0];
      const entry = Object.hasOwn(catalogue, english) ? catalogue[english] : undefined;
      const better = reviewed.includes(english) ? entry : undefined;
      const columns = LOCALES.map((locale, column) => {
        if (locale === 'en') return english;
        if (locale === 'en-AU') return entry?.[locale] || english;
        return better?.[locale] || row[column]!;
      });
      return [key, columns];
    }),
  );
}

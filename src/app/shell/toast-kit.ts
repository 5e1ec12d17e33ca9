import { ToastController } from '@ionic/angular/toast-controller';
import { addIcons } from 'ionicons';
import { checkmarkCircleOutline } from 'ionicons/icons';

// Loaded on demand as one file, because a separate import of the icon would load all icons.
addIcons({ checkmarkCircleOutline });

export { ToastController };
